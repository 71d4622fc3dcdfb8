/**
 * Every thread that this page has seen. The realtime state knows channels only; threads come from requests and events,
 * and a new gateway session forgets them.
 */

import type {
  ServerMessage,
  Snowflake,
  Thread,
  ThreadMembership,
  ThreadMembersUpdate,
  User,
} from '@kelva/contract/records'
import { create } from 'zustand'
import { isThread } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { readIfLost } from '../../../core/server/readIfLost'
import {
  changeThread,
  createThread,
  createThreadFromMessage,
  deleteThread,
  fetchThread,
  fetchThreadMembers,
  fetchThreads,
  followThread,
  muteThread,
  type NewThread,
  type ThreadPatch,
  unfollowThread,
} from './api'
import {
  applyMembersToThread,
  bumpThreadOnMessage,
  mergeThreads,
  type ThreadMap,
  withMembership,
} from './threadRecords'

/**
 * A page this full may have been cut off, so loadActive does not treat it as the whole list.
 */
const ACTIVE_LIMIT = 100
const ARCHIVED_PAGE = 50

type LoadStatus = 'loading' | 'ready' | 'error'
type ById<Value> = Readonly<Record<Snowflake, Value>>

export interface ArchivedThreadList {
  /**
   * Identifiers only. The records are in `byId` and may have been reopened since, so readers must
   * check `archived` again.
   */
  ids: readonly Snowflake[]
  hasMore: boolean
  cursor: string | null
  status: LoadStatus
}

export interface ThreadMemberList {
  users: readonly User[]
  status: LoadStatus
}

interface ThreadState {
  byId: ThreadMap
  /** Deleted for good, even if a late record of it arrives. */
  deleted: ById<true>
  /** Whether the open threads of a channel have been loaded; the threads themselves are in `byId`. */
  active: ById<LoadStatus>
  archived: ById<ArchivedThreadList>
  members: ById<ThreadMemberList>
}

/** Loads never reject; writes reject with the request's error, after their effect was undone. */
export interface ThreadStore extends ThreadState {
  upsert(threads: readonly Thread[]): void
  loadActive(parentId: Snowflake): Promise<void>
  loadArchived(parentId: Snowflake, more?: boolean): Promise<void>
  /** The thread with the user's own membership; null when there is no such thread, or it cannot be loaded. */
  ensure(threadId: Snowflake, force?: boolean): Promise<Thread | null>
  loadMembers(threadId: Snowflake): Promise<void>
  join(threadId: Snowflake): Promise<void>
  leave(threadId: Snowflake): Promise<void>
  setMuted(threadId: Snowflake, muted: boolean): Promise<void>
  update(threadId: Snowflake, patch: ThreadPatch): Promise<Thread>
  remove(threadId: Snowflake): Promise<void>
  start(parentId: Snowflake, thread: NewThread): Promise<Thread>
  startFromMessage(channelId: Snowflake, messageId: Snowflake, name: string): Promise<Thread>
  applyDelete(threadId: Snowflake): void
  applyMembers(update: ThreadMembersUpdate): void
  /** Returns the changed thread of the message, or null when the thread is not in the store. */
  applyMessage(message: ServerMessage): Thread | null
  /** Forgets the threads of some channels, and returns their identifiers. */
  forgetIn(parentIds: readonly Snowflake[]): Snowflake[]
  reset(): void
}

const EMPTY: ThreadState = { byId: {}, deleted: {}, active: {}, archived: {}, members: {} }

/**
 * Its 'loading' does not block the first load, because loadArchived checks the stored entry for a
 * running request, not this default.
 */
const NO_ARCHIVE: ArchivedThreadList = { ids: [], hasMore: false, cursor: null, status: 'loading' }

export const useThreadStore = create<ThreadStore>()((set, get) => {
  /** Answers that arrive after a reset belong to another session, perhaps to another user. */
  let generation = 0
  // Running requests of `ensure` by thread, so that several callers share one.
  const fetches = new Map<Snowflake, Promise<Thread | null>>()

  // Changes a known record and returns the result, or null for an unknown thread. If `change`
  // hands back the same object, nothing is set and no subscriber is woken.
  function changeRecord(threadId: Snowflake, change: (thread: Thread) => Thread): Thread | null {
    const thread = get().byId[threadId]
    if (!thread) return null
    const next = change(thread)
    if (next !== thread) set(({ byId }) => ({ byId: { ...byId, [threadId]: next } }))
    return next
  }

  async function store(request: Promise<Thread>): Promise<Thread> {
    const session = generation
    const thread = await request
    // After a reset the caller still gets its answer, but the new session's store is left alone.
    if (session !== generation) return thread
    get().upsert([thread])
    // The stored record is preferred, since merging may have kept fields that the answer lacks.
    return get().byId[thread.id] ?? thread
  }

  /** Shows the membership at once. A failure restores the old one, unless it has changed since. */
  async function changeMembership(
    threadId: Snowflake,
    change: Partial<ThreadMembership>,
    request: () => Promise<unknown>,
  ): Promise<void> {
    const before = get().byId[threadId]?.me
    // withMembership makes a new object, so `wanted` also serves as a mark: as long as the record
    // holds this very object, nothing else has changed the membership.
    const wanted = changeRecord(threadId, (thread) => withMembership(thread, change))?.me
    const answer = (me: ThreadMembership | null | undefined) =>
      changeRecord(threadId, (thread) => (thread.me === wanted ? { ...thread, me } : thread))
    try {
      // The fallback reads the whole thread and stores it. It returns nothing, so `saved` is then
      // empty and the line below does not overwrite what was read.
      const saved = await readIfLost(request(), async () => get().upsert([await fetchThread(threadId)]))
      if (saved) answer(saved as ThreadMembership)
    } catch (error) {
      // If joining fails, `joined` goes back from true to its old value. Had an event replaced the
      // membership meanwhile, `answer` would find another object and leave it.
      answer(before)
      throw error
    }
  }

  function setMembers(threadId: Snowflake, list: Partial<ThreadMemberList>) {
    set(({ members }) => {
      // The partial list is laid over the old one, so people already loaded stay visible while a
      // reload runs or after it fails.
      const before = members[threadId] ?? { users: [], status: 'loading' }
      return { members: { ...members, [threadId]: { ...before, ...list } } }
    })
  }

  return {
    ...EMPTY,

    upsert: (threads) => set(({ byId }) => ({ byId: mergeThreads(byId, threads) })),

    async loadActive(parentId) {
      // A second call returns at once and does not wait for the first.
      if (get().active[parentId] === 'loading') return
      const session = generation
      const setStatus = (status: LoadStatus) => set(({ active }) => ({ active: { ...active, [parentId]: status } }))
      setStatus('loading')
      // Records are replaced, never changed in place, so comparing with this snapshot shows which
      // ones were touched during the request.
      const known = get().byId
      try {
        const { threads, nextCursor } = await fetchThreads(parentId, { archived: false, limit: ACTIVE_LIMIT })
        if (session !== generation) return
        // Absence means something only if the answer is the whole list. 40 threads without a
        // cursor are complete; 100 without one may not be, so then no thread is closed.
        const isComplete = !nextCursor && threads.length < ACTIVE_LIMIT
        const answered = new Set(threads.map((thread) => thread.id))
        // Missing threads were closed, if they were open when the request was sent and no event has changed them since.
        const closed = Object.values(get().byId).filter(
          (thread) =>
            isComplete &&
            thread.parentId === parentId &&
            !thread.archived &&
            thread === known[thread.id] &&
            !answered.has(thread.id),
        )
        // Closed threads are marked as archived, not removed, so a view that shows one keeps its
        // record.
        get().upsert([...threads, ...closed.map((thread) => ({ ...thread, archived: true }))])
        setStatus('ready')
      } catch {
        if (session === generation) setStatus('error')
      }
    },

    async loadArchived(parentId, more = false) {
      const before = get().archived[parentId] ?? NO_ARCHIVE
      // Besides a running load, this stops a request for more when there is no cursor to continue
      // from.
      if (get().archived[parentId]?.status === 'loading' || (more && !before.cursor)) return
      const session = generation
      // Each step builds on the list as it was before the request. After an error the old
      // identifiers and cursor are still there, and a retry continues from the same place.
      const setList = (list: Partial<ArchivedThreadList>) =>
        set(({ archived }) => ({ archived: { ...archived, [parentId]: { ...before, ...list } } }))
      setList({ status: 'loading' })
      try {
        const page = await fetchThreads(parentId, {
          archived: true,
          limit: ARCHIVED_PAGE,
          ...(more && before.cursor && { before: before.cursor }),
        })
        if (session !== generation) return
        get().upsert(page.threads)
        const ids = page.threads.map((thread) => thread.id)
        const cursor = page.nextCursor ?? null
        // Pages may overlap, so the Set drops repeats: 9, 8 followed by 8, 7 gives 9, 8, 7. A
        // first page replaces the list instead.
        setList({
          ids: more ? [...new Set([...before.ids, ...ids])] : ids,
          hasMore: cursor !== null,
          cursor,
          status: 'ready',
        })
      } catch {
        if (session === generation) setList({ status: 'error' })
      }
    },

    ensure(threadId, force = false) {
      const stored = get().byId[threadId]
      // A record without the viewer's membership does not count as complete and is fetched.
      if (stored?.me && !force) return Promise.resolve(stored)
      // Even a forced call joins a request that is already running.
      const running = fetches.get(threadId)
      if (running) return running
      const session = generation
      const fetched = fetchThread(threadId)
        .then((thread) => {
          // The request answers for any channel identifier, so one that is no thread counts as not
          // found.
          if (session !== generation || !isThread(thread)) return null
          get().upsert([thread])
          return get().byId[threadId] ?? null
        })
        .catch(() => null)
        .finally(() => fetches.get(threadId) === fetched && fetches.delete(threadId))
      // Callbacks of a promise run later, so the entry is in place before the cleanup above can
      // look for it. That cleanup compares promises, so a request from before a reset cannot
      // remove a newer entry for the same thread.
      fetches.set(threadId, fetched)
      return fetched
    },

    async loadMembers(threadId) {
      const session = generation
      setMembers(threadId, { status: 'loading' })
      try {
        const users = await fetchThreadMembers(threadId)
        if (session === generation) setMembers(threadId, { users, status: 'ready' })
      } catch {
        if (session === generation) setMembers(threadId, { status: 'error' })
      }
    },

    join: (threadId) => changeMembership(threadId, { joined: true }, () => followThread(threadId)),
    leave: (threadId) => changeMembership(threadId, { joined: false }, () => unfollowThread(threadId)),
    // Both muting and unmuting show the user as joined at once.
    setMuted: (threadId, muted) =>
      changeMembership(threadId, { joined: true, muted }, () => muteThread(threadId, muted)),

    // Unlike a membership, these three show nothing until the server has answered.
    update: (threadId, patch) => store(changeThread(threadId, patch)),
    start: (parentId, thread) => store(createThread(parentId, thread)),
    startFromMessage: (channelId, messageId, name) => store(createThreadFromMessage(channelId, messageId, name)),

    async remove(threadId) {
      // If the request fails, the next line does not run and the thread stays in the store.
      await deleteThread(threadId)
      get().applyDelete(threadId)
    },

    applyDelete: (threadId) =>
      set(({ byId, deleted }) => {
        // Copies the map without this thread. The mark in `deleted` then keeps it out of the lists
        // even if a late record is stored again.
        const { [threadId]: _, ...rest } = byId
        return { byId: rest, deleted: { ...deleted, [threadId]: true } }
      }),

    applyMembers(update) {
      const threadId = update.threadId ?? update.id
      if (!threadId) return
      const { me, users, members: communityMembers } = useGatewayStore.getState()
      // The member count and the viewer's own membership change even when no list of people has
      // been loaded.
      changeRecord(threadId, (thread) => applyMembersToThread(thread, update, me?.id ?? null))
      const list = get().members[threadId]
      if (list?.status !== 'ready') return

      const stay = list.users.filter(({ id }) => !update.removedUserIds.includes(id))
      // People already listed are left out, so a repeated event adds nobody twice. With A and B
      // listed, A removed and B and C added, B stays and only C is new.
      const newIds = update.addedUserIds.filter((id) => !stay.some((user) => user.id === id))
      // Looks among the known users first, then among the members of any community. Someone found
      // in neither adds no entry.
      const found = newIds.flatMap(
        (id) => users[id] ?? Object.values(communityMembers).find((members) => members[id])?.[id]?.user ?? [],
      )
      if (found.length > 0 || stay.length < list.users.length) setMembers(threadId, { users: [...stay, ...found] })
      // An event carries identifiers only, so one unknown person is reason to load the whole list
      // again.
      if (found.length < newIds.length) void get().loadMembers(threadId)
    },

    applyMessage: (message) =>
      changeRecord(message.channelId, (thread) => {
        // A thread's messages carry its identifier as their channel. If the parent is unknown, the
        // thread is not treated as a forum post.
        const parent = useGatewayStore.getState().channels[thread.parentId]
        return bumpThreadOnMessage(thread, message, parent?.type === 'FORUM')
      }),

    forgetIn(parentIds) {
      const { byId } = get()
      const gone = Object.keys(byId).filter((id) => parentIds.includes(byId[id]!.parentId))
      if (gone.length > 0) {
        set({ byId: Object.fromEntries(Object.entries(byId).filter(([id]) => !gone.includes(id))) })
      }
      return gone
    },

    reset() {
      // Requests still running compare this number when they answer, and then leave the new state
      // alone.
      generation += 1
      // Otherwise `ensure` would hand out a request of the old session, which now ends in null.
      fetches.clear()
      // `set` merges, so the data is emptied while the store's functions remain.
      set(EMPTY)
    },
  }
})
