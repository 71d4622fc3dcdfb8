import { isDmRefused } from '../../../core/people/conversations'
import type { DmChannel, MessageRecord, Relationship, User } from '../../../core/records'
import type { MessageState } from '../messages/messageStore'

/** Why nothing can be written; `blocked` is the user's own doing, and the composer says so itself. */
export type ConversationLock = 'refused' | 'deactivated' | null

interface LockReasons {
  conversation: DmChannel
  /** The other person of a conversation between two. */
  other: User | undefined
  relationship: Pick<Relationship, 'type' | 'since'> | undefined
  /** When the server last refused a message from here. */
  refusedAt: string | null
}

export function conversationLock({ conversation, other, relationship, refusedAt }: LockReasons): ConversationLock {
  if (conversation.type === 'DM' && (other?.deactivated || conversation.reason === 'deactivated')) return 'deactivated'
  if (isDmRefused(conversation, relationship?.type)) return 'refused'
  if (!refusedAt) return null
  // A refusal from before the friendship says nothing any more.
  const isOutdated = relationship?.type === 'FRIEND' && Date.parse(refusedAt) < Date.parse(relationship.since)
  return isOutdated ? null : 'refused'
}

const isRefused = ({ local, errorCode }: MessageRecord) => local === 'failed' && errorCode === 'FORBIDDEN'

/** When the latest message was written here that the server refused to deliver; null when none stands refused. */
export function selectRefusedAt({ channels, outbox }: MessageState, channelId: string): string | null {
  const refused = outbox[channelId]?.findLast(isRefused) ?? channels[channelId]?.items.findLast(isRefused)
  return refused?.createdAt ?? null
}
