import type { MessageDraft, ServerMessage, Snowflake, Thread, ThreadMembership, User } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

const PEOPLE = 100
/** The server gives single messages only with their neighbours. */
const WITH_NEIGHBOURS = 3

export interface ThreadPage {
  threads: Thread[]
  nextCursor?: string | null
}

export interface ThreadQuery {
  archived: boolean
  limit: number
  /** Where the page before ended. */
  before?: string
}

export interface NewThread {
  name: string
  type?: 'public' | 'private'
  appliedTags?: Snowflake[]
  /** The opening message of a forum post. */
  message?: Pick<MessageDraft, 'content' | 'nonce' | 'attachmentIds'>
}

/** One change at a time. */
export type ThreadPatch = { name: string } | { archived: boolean } | { locked: boolean }

export const fetchThreads = (parentId: Snowflake, query: ThreadQuery) =>
  api.get<ThreadPage>(path`/channels/${parentId}/threads`, { query: { ...query } })

/** Answers with whatever channel bears the identifier, so look at its type. */
export const fetchThread = (threadId: Snowflake) => api.get<Thread>(path`/threads/${threadId}`)

export const createThread = (parentId: Snowflake, thread: NewThread) =>
  api.post<Thread>(path`/channels/${parentId}/threads`, thread)

export const createThreadFromMessage = (channelId: Snowflake, messageId: Snowflake, name: string) =>
  api.post<Thread>(path`/channels/${channelId}/messages/${messageId}/threads`, { name })

export const changeThread = (threadId: Snowflake, patch: ThreadPatch) =>
  api.patch<Thread>(path`/threads/${threadId}`, patch)

export const deleteThread = (threadId: Snowflake) => api.delete(path`/threads/${threadId}`)

export const fetchThreadMembers = (threadId: Snowflake) =>
  api.get<User[]>(path`/channels/${threadId}/thread-members`, { query: { limit: PEOPLE } })

export const followThread = (threadId: Snowflake) => api.put(path`/channels/${threadId}/thread-members/@me`)

export const unfollowThread = (threadId: Snowflake) => api.delete(path`/channels/${threadId}/thread-members/@me`)

export const muteThread = (threadId: Snowflake, muted: boolean) =>
  api.patch<ThreadMembership>(path`/channels/${threadId}/thread-members/@me`, { muted })

export async function fetchMessage(
  channelId: Snowflake,
  messageId: Snowflake,
  signal: AbortSignal,
): Promise<ServerMessage | null> {
  const query = { around: messageId, limit: WITH_NEIGHBOURS }
  const messages = await api.get<ServerMessage[]>(path`/channels/${channelId}/messages`, { query, signal })
  return messages.find(({ id }) => id === messageId) ?? null
}
