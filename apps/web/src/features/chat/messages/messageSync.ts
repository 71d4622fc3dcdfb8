import type { Snowflake } from '@kelva/contract/records'
import { type EventListeners, onEvents } from '../../../core/gateway/gateway'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { usePendingUploadStore } from '../uploads/pendingUploads'
import { useMessageStore } from './messageStore'

let installed = false

/** The parent channel of a thread, which the realtime store does not know; the thread store plugs itself in. */
let threadParentOf: (threadId: Snowflake) => Snowflake | undefined = () => undefined

export function setThreadParentLookup(lookup: typeof threadParentOf): void {
  threadParentOf = lookup
}

export const threadParentId = (threadId: Snowflake): Snowflake | undefined => threadParentOf(threadId)

/** Keeps the message store current from the gateway, from the first time that a chat is shown until the page unloads. */
export function installMessageSync(): void {
  if (installed) return
  installed = true
  const { sessionId, me } = useGatewayStore.getState()
  if (sessionId && me) useMessageStore.getState().onReady(sessionId, me.id)
  onEvents(LISTENERS)
}

/** Whether deleted messages of a channel leave a tombstone: only moderators see them. */
export function canTombstoneDeletes(channelId: Snowflake): boolean {
  const state = useGatewayStore.getState()
  const id = state.channels[channelId] ? channelId : threadParentOf(channelId)
  return !!id && !!state.channels[id]?.communityId && selectHasChannelPermission(state, id, 'MANAGE_MESSAGES')
}

const messages = useMessageStore.getState()

const LISTENERS: EventListeners = {
  READY: ({ sessionId, user }) => messages.onReady(sessionId, user.id),
  MESSAGE_CREATE: messages.applyCreate,
  MESSAGE_UPDATE: messages.applyUpdate,
  MESSAGE_DELETE: (event) => messages.applyDelete(event, canTombstoneDeletes(event.channelId)),
  MESSAGE_DELETE_BULK: (event) => messages.applyBulkDelete(event, canTombstoneDeletes(event.channelId)),
  MESSAGE_REACTION_ADD: (event) => messages.applyReaction(event, true),
  MESSAGE_REACTION_REMOVE: (event) => messages.applyReaction(event, false),
  MESSAGE_POLL_VOTE_ADD: messages.applyPollVote,
  MESSAGE_POLL_VOTE_REMOVE: messages.applyPollVote,
  CHANNEL_PINS_UPDATE: ({ channelId }) => messages.applyPinsUpdate(channelId),
  ATTACHMENT_UPDATE: usePendingUploadStore.getState().applyAttachment,
}
