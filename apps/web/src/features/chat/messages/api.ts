import type { MessageDraft, ServerMessage, Snowflake } from '@kelva/contract/records'
import { MESSAGE_PAGE_SIZE } from '../../../core/messages/window'
import { api, path } from '../../../core/server/api'
import { unlessGone } from '../../../core/server/unlessGone'

/**
 * On a dead connection browsers wait for minutes, and what was written later waits as well. The server recognises a
 * repeated message, so the first request is given up early. After that its answers may merely be slow.
 */
const FIRST_WAIT_MS = 10_000
const LONGEST_WAIT_MS = 30_000

/** The position of a page of history; without any of these it is the newest. */
export interface PagePosition {
  around?: Snowflake
  before?: Snowflake
  after?: Snowflake
}

export function fetchMessages(channelId: Snowflake, position: PagePosition = {}): Promise<ServerMessage[]> {
  return api.get(path`/channels/${channelId}/messages`, { query: { limit: MESSAGE_PAGE_SIZE, ...position } })
}

export function createMessage(channelId: Snowflake, draft: MessageDraft, isRepeated: boolean): Promise<ServerMessage> {
  const body = {
    content: draft.content,
    nonce: draft.nonce,
    replyTo: draft.replyTo ?? null,
    replyPing: draft.replyPing ?? true,
    attachmentIds: draft.attachmentIds ?? [],
    flags: draft.flags ?? 0,
    poll: draft.poll,
    voiceNote: draft.voiceNote || undefined,
    mediaTsMs: draft.mediaTsMs,
  }
  const signal = AbortSignal.timeout(isRepeated || body.attachmentIds.length > 0 ? LONGEST_WAIT_MS : FIRST_WAIT_MS)
  return api.post(path`/channels/${channelId}/messages`, body, { signal })
}

export function editMessage(channelId: Snowflake, messageId: Snowflake, content: string): Promise<ServerMessage> {
  return api.patch(path`/channels/${channelId}/messages/${messageId}`, { content })
}

export function deleteMessage(channelId: Snowflake, messageId: Snowflake): Promise<void> {
  return unlessGone(api.delete(path`/channels/${channelId}/messages/${messageId}`), 'UNKNOWN_MESSAGE')
}

export function setReaction(
  channelId: Snowflake,
  messageId: Snowflake,
  emoji: string,
  reacted: boolean,
): Promise<void> {
  const address = path`/channels/${channelId}/messages/${messageId}/reactions/${emoji}/@me`
  return reacted ? api.put(address) : api.delete(address)
}

export function setMessagePinned(channelId: Snowflake, messageId: Snowflake, pinned: boolean): Promise<void> {
  const address = path`/channels/${channelId}/pins/${messageId}`
  return pinned ? api.put(address) : api.delete(address)
}

export function fetchPins(channelId: Snowflake): Promise<ServerMessage[]> {
  return api.get(path`/channels/${channelId}/pins`)
}
