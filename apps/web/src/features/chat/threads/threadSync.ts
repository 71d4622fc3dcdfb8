import type { ServerMessage, Snowflake, Thread } from '@kelva/contract/records'
import { onAccountChange } from '../../../core/account/accountReset'
import { type EventListeners, hearEvent, onEvents } from '../../../core/gateway/gateway'
import { onReadingRights } from '../../../core/messages/readingRights'
import { isThread } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { queryClient } from '../../../core/server/queryClient'
import { forumPostsKey } from '../forum/api'
import { useMessageStore } from '../messages/messageStore'
import { installMessageSync, setThreadParentLookup } from '../messages/messageSync'
import { useThreadStore } from './threadStore'

let installed = false
/** The gateway session that the threads were learned in. */
let sessionId: string | null = null

/** Keeps messages, threads, and the marks of threads under the messages that started them, current from the gateway. */
export function installThreadSync(): void {
  if (installed) return
  installed = true
  // This comes first: the marks are set on messages that the same event may change.
  const missed = installMessageSync()
  // The first READY has usually come before this code was loaded.
  sessionId = useGatewayStore.getState().sessionId
  setThreadParentLookup((threadId) => useThreadStore.getState().byId[threadId]?.parentId)
  onEvents(LISTENERS)
  for (const event of missed) hearEvent(LISTENERS, event)
  onAccountChange(useThreadStore.getState().reset)
  onReadingRights(heldChannels, forgetChannels)
}

/** The channels of which this page holds messages or threads. */
function heldChannels(): Snowflake[] {
  const { channels, pins } = useMessageStore.getState()
  const threads = Object.values(useThreadStore.getState().byId)
  return [...Object.keys(channels), ...Object.keys(pins), ...threads.map(({ parentId }) => parentId)]
}

function forgetChannels(channelIds: readonly Snowflake[]): void {
  useMessageStore.getState().forget([...channelIds, ...useThreadStore.getState().forgetIn(channelIds)])
  void queryClient.invalidateQueries({
    queryKey: forumPostsKey,
    predicate: ({ queryKey }) => channelIds.includes(queryKey[forumPostsKey.length] as Snowflake),
  })
}

const LISTENERS: EventListeners = {
  READY(ready) {
    if (sessionId !== null && sessionId !== ready.sessionId) {
      useThreadStore.getState().reset()
      // The marks of deleted posts are gone too.
      void queryClient.invalidateQueries({ queryKey: forumPostsKey })
    }
    sessionId = ready.sessionId
  },
  THREAD_CREATE: applyThread,
  THREAD_UPDATE: applyThread,
  THREAD_DELETE({ id, parentId }) {
    useThreadStore.getState().applyDelete(id)
    useMessageStore.getState().applyThreadSummary(id, null, parentId)
  },
  THREAD_MEMBERS_UPDATE: (update) => useThreadStore.getState().applyMembers(update),
  MESSAGE_CREATE: applyMessage,
  MESSAGE_UPDATE({ id, channelId, content }) {
    const shown = useThreadStore.getState().byId[channelId]?.preview
    if (shown?.messageId === id && content !== undefined) readAgain(channelId)
  },
  MESSAGE_DELETE: ({ channelId }) => readAgain(channelId),
  MESSAGE_DELETE_BULK: ({ channelId }) => readAgain(channelId),
}

/** Lists show one message of each thread and how many there are, so neither may stay when some are taken away. */
function readAgain(threadId: Snowflake): void {
  const { byId, ensure } = useThreadStore.getState()
  if (byId[threadId]) void ensure(threadId, true).then((thread) => showOnStarter(thread ?? undefined))
}

function applyThread(thread: Thread): void {
  if (!isThread(thread)) return
  useThreadStore.getState().upsert([thread])
  showOnStarter(useThreadStore.getState().byId[thread.id])
}

/** The message that a thread was started from shows the thread's current state. */
function showOnStarter(thread: Thread | undefined): void {
  if (!thread?.parentMessageId) return
  const { id, parentId, name, archived, messageCount, lastMessageAt = null } = thread
  useMessageStore.getState().applyThreadSummary(id, { name, archived, messageCount, lastMessageAt }, parentId)
}

function applyMessage(message: ServerMessage): void {
  const thread = useThreadStore.getState().applyMessage(message)
  if (thread) {
    showOnStarter(thread)
    return
  }
  const { channelId, createdAt, type } = message
  const { channels, applyThreadSummary } = useMessageStore.getState()
  // A thread that was never opened is known only by its mark.
  if (type.startsWith('SYSTEM_') || channels[channelId] || useGatewayStore.getState().channels[channelId]) return
  applyThreadSummary(channelId, (summary) =>
    summary.lastMessageAt && summary.lastMessageAt >= createdAt
      ? {}
      : { messageCount: summary.messageCount + 1, lastMessageAt: createdAt },
  )
}
