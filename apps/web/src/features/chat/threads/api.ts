import type { MessageDraft, ServerMessage, Snowflake, Thread, ThreadMembership, User } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { useGatewayStore } from '../../../core/realtime/store'
import { api, path } from '../../../core/server/api'
import { attemptsAt } from '../../../core/server/attempts'
import { unlessGone } from '../../../core/server/unlessGone'

const PEOPLE = 100
/** A thread that was created a moment ago is among this many of the channel's newest. */
const NEWEST = 25
/** The server returns a single message only together with its neighbours. */
const WITH_NEIGHBOURS = 3

export interface ThreadPage {
  threads: Thread[]
  nextCursor?: string | null
}

export interface ThreadQuery {
  archived: boolean
  limit: number
  /** The end of the page before. */
  before?: string
}

export interface NewThread {
  name: string
  type?: 'public' | 'private'
  appliedTags?: Snowflake[]
  /** The opening message of a forum post. */
  message?: Pick<MessageDraft, 'content' | 'attachmentIds'>
}

/** One change at a time. */
export type ThreadPatch = { name: string } | { archived: boolean } | { locked: boolean }

export const fetchThreads = (parentId: Snowflake, query: ThreadQuery) =>
  api.get<ThreadPage>(path`/channels/${parentId}/threads`, { query: { ...query } })

/** Returns any channel with this identifier, so check its type. */
export const fetchThread = (threadId: Snowflake) => api.get<Thread>(path`/threads/${threadId}`)

const once = attemptsAt('threads')

/** The server recognises a repeated post by its message. For other threads, the list shows whether one was created. */
export function createThread(parentId: Snowflake, thread: NewThread): Promise<Thread> {
  const { message } = thread
  const send = (nonce: string) =>
    api.post<Thread>(path`/channels/${parentId}/threads`, {
      ...thread,
      ...(message && { message: { ...message, nonce } }),
    })
  if (message) return once([parentId, thread], send)
  const { channels, me } = useGatewayStore.getState()
  const before = channels[parentId]?.lastMessageId ?? '0'
  const find = async () => {
    const { threads } = await fetchThreads(parentId, { archived: false, limit: NEWEST })
    return threads.find(
      ({ id, name, ownerId }) => name === thread.name && ownerId === me?.id && compareIdStrings(id, before) > 0,
    )
  }
  return once([parentId, thread], send, find)
}

/** A message has one thread. After a lost answer, a repeated request returns that thread instead of an error. */
export function createThreadFromMessage(channelId: Snowflake, messageId: Snowflake, name: string): Promise<Thread> {
  const find = async () => {
    const thread = (await fetchMessage(channelId, messageId))?.thread
    return thread ? fetchThread(thread.id) : undefined
  }
  const send = () => api.post<Thread>(path`/channels/${channelId}/messages/${messageId}/threads`, { name })
  return once([channelId, messageId], send, find)
}

export const changeThread = (threadId: Snowflake, patch: ThreadPatch) =>
  api.patch<Thread>(path`/threads/${threadId}`, patch)

export const deleteThread = (threadId: Snowflake) =>
  unlessGone(api.delete(path`/threads/${threadId}`), 'UNKNOWN_THREAD')

export const fetchThreadMembers = (threadId: Snowflake) =>
  api.get<User[]>(path`/channels/${threadId}/thread-members`, { query: { limit: PEOPLE } })

export const followThread = (threadId: Snowflake) => api.put(path`/channels/${threadId}/thread-members/@me`)

export const unfollowThread = (threadId: Snowflake) => api.delete(path`/channels/${threadId}/thread-members/@me`)

export const muteThread = (threadId: Snowflake, muted: boolean) =>
  api.patch<ThreadMembership>(path`/channels/${threadId}/thread-members/@me`, { muted })

export async function fetchMessage(
  channelId: Snowflake,
  messageId: Snowflake,
  signal?: AbortSignal,
): Promise<ServerMessage | null> {
  const query = { around: messageId, limit: WITH_NEIGHBOURS }
  const messages = await api.get<ServerMessage[]>(path`/channels/${channelId}/messages`, { query, signal })
  return messages.find(({ id }) => id === messageId) ?? null
}
