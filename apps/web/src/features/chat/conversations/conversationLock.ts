import type { DmChannel, MessageRecord, Relationship, User } from '@kelva/contract/records'
import { isDmRefused } from '../../../core/people/conversations'
import type { MessageState } from '../messages/messageStore'

/** Why nothing can be written; `blocked` is the user's own doing, and the composer says so itself. */
export type ConversationLock = 'refused' | 'deactivated' | null

interface LockReasons {
  conversation: DmChannel
  /** The other person of a conversation between two. */
  other: User | undefined
  relationship: Pick<Relationship, 'type' | 'since'> | undefined
  /** The latest message from here that the server refused. */
  refused: Pick<MessageRecord, 'friendsSince'> | null
}

export function conversationLock({ conversation, other, relationship, refused }: LockReasons): ConversationLock {
  if (conversation.type === 'DM' && (other?.deactivated || conversation.reason === 'deactivated')) return 'deactivated'
  if (isDmRefused(conversation, relationship?.type)) return 'refused'
  if (!refused) return null
  // A refusal from before the friendship says nothing any more.
  const isOutdated = relationship?.type === 'FRIEND' && relationship.since !== refused.friendsSince
  return isOutdated ? null : 'refused'
}

const isRefused = ({ local, errorCode }: MessageRecord) => local === 'failed' && errorCode === 'FORBIDDEN'

/** The latest message written here that the server refused to deliver; null when there is none. */
export function selectRefused({ channels, outbox }: MessageState, channelId: string): MessageRecord | null {
  return outbox[channelId]?.findLast(isRefused) ?? channels[channelId]?.items.findLast(isRefused) ?? null
}
