/** Addresses below a channel: its threads and its messages. */
import type { Snowflake } from '../../../core/records'

export interface ThreadPlace {
  threadId: Snowflake
  messageId: Snowflake | null
}

const THREAD = /^threads\/(\d{1,20})(?:\/(\d{1,20}))?\/?$/

/** Reads what follows the channel in an address; null when it names no thread. */
export function parseThreadPath(rest: string): ThreadPlace | null {
  const [, threadId, messageId = null] = THREAD.exec(rest) ?? []
  return threadId ? { threadId, messageId } : null
}

/** The message that an address names; null for anything else. */
export function parseMessagePath(rest: string): Snowflake | null {
  return /^\d{1,20}$/.test(rest) ? rest : null
}

/** `full` shows the thread alone instead of beside its channel. */
export function threadPath(communityId: Snowflake, channelId: Snowflake, threadId: Snowflake, full = false): string {
  return `/c/${communityId}/${channelId}/threads/${threadId}${full ? '?view=full' : ''}`
}
