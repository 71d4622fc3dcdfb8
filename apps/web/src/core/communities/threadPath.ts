/** Addresses below a channel: its threads and its messages. */
import type { Snowflake } from '@kelva/contract/records'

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

/** Another thread takes the place of the one that is open beside the channel: one step back always closes it. */
export const openingThread = (parentId: Snowflake) => ({
  replace: window.location.pathname.includes(`/${parentId}/threads/`),
})

interface ThreadPathOptions {
  /** A message of the thread to show. */
  messageId?: Snowflake | null
  /** Shows the thread alone instead of beside its channel. */
  full?: boolean
}

/** The address of a thread, or of a forum's post, under the channel that it hangs under. */
export function threadPath(
  communityId: Snowflake,
  parentId: Snowflake,
  threadId: Snowflake,
  { messageId, full }: ThreadPathOptions = {},
): string {
  return `/c/${communityId}/${parentId}/threads/${threadId}${messageId ? `/${messageId}` : ''}${full ? '?view=full' : ''}`
}
