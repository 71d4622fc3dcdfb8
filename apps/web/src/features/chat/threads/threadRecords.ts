/** The records of threads in the store, and how events change them. */

import type { ServerMessage, Snowflake, Thread, ThreadMembership, ThreadMembersUpdate } from '@kelva/contract/records'
import { compareIdStrings, snowflakeDate } from '@kelva/contract/snowflake'

export type ThreadMap = Readonly<Record<Snowflake, Thread>>

/** Records from lists lack what concerns this viewer; those fields keep their values. */
function mergeThread(stored: Thread | undefined, incoming: Thread): Thread {
  const newest = incoming.lastMessageId ? snowflakeDate(incoming.lastMessageId).toISOString() : null
  return {
    ...stored,
    ...incoming,
    lastMessageAt: 'lastMessageAt' in incoming ? incoming.lastMessageAt : (newest ?? stored?.lastMessageAt ?? null),
    me: 'me' in incoming ? incoming.me : (stored?.me ?? null),
    preview: 'preview' in incoming ? incoming.preview : (stored?.preview ?? null),
  }
}

export function mergeThreads(threads: ThreadMap, incoming: readonly Thread[]): ThreadMap {
  if (incoming.length === 0) return threads
  return {
    ...threads,
    ...Object.fromEntries(incoming.map((thread) => [thread.id, mergeThread(threads[thread.id], thread)])),
  }
}

const compareNewest = (a: Thread, b: Thread) =>
  compareIdStrings(b.lastMessageId ?? '', a.lastMessageId ?? '') || compareIdStrings(b.id, a.id)

/** The open threads of a channel, the most recently used first. */
export function activeThreadsOf(
  parentId: Snowflake,
  threads: ThreadMap,
  deleted: Readonly<Record<Snowflake, true>>,
): Thread[] {
  return Object.values(threads)
    .filter((thread) => thread.parentId === parentId && !thread.archived && !deleted[thread.id])
    .sort(compareNewest)
}

/**
 * How a new message changes its thread. The opening message of a post and system messages are no replies. A post goes on
 * showing its opening message; other threads show their latest.
 */
export function bumpThreadOnMessage(thread: Thread, message: ServerMessage, isPost: boolean): Thread {
  const { id, type, createdAt, author, content, poll } = message
  if (thread.lastMessageId && compareIdStrings(id, thread.lastMessageId) <= 0) return thread
  const isSystem = type.startsWith('SYSTEM_')
  const isReply = id !== thread.preview?.messageId && !isSystem
  const keepsPreview = isSystem || (isPost && thread.preview)
  return {
    ...thread,
    preview: keepsPreview
      ? thread.preview
      : { messageId: id, author, content: content || (poll?.question ?? ''), image: null, reactionCount: 0 },
    lastMessageId: id,
    lastMessageAt: createdAt,
    messageCount: thread.messageCount + (isReply ? 1 : 0),
  }
}

export function withMembership(thread: Thread, change: Partial<ThreadMembership>): Thread {
  return { ...thread, me: { joined: false, muted: false, ...thread.me, ...change } }
}

export function applyMembersToThread(thread: Thread, update: ThreadMembersUpdate, meId: Snowflake | null): Thread {
  const { memberCount, addedUserIds, removedUserIds } = update
  const joins = meId !== null && addedUserIds.includes(meId)
  const leaves = meId !== null && removedUserIds.includes(meId)
  const isMine = (joins || leaves) && thread.me?.joined !== joins
  if (thread.memberCount === memberCount && !isMine) return thread
  const counted = { ...thread, memberCount }
  return isMine ? withMembership(counted, { joined: joins }) : counted
}
