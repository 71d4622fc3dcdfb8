/** Telling the server what has been read. The read states themselves come back through the gateway. */

import type { ChannelType, Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { onAccountChange } from '../account/accountReset'
import { channelsOfCommunity } from '../realtime/channelIndex'
import { type GatewayState, useGatewayStore } from '../realtime/store'
import { hasUnread } from '../realtime/unread'
import { ApiError, api, path } from '../server/api'
import { LOCAL_ID_PREFIX } from './window'

/** Marking a folder as read can mean thousands of requests; this many run at a time. */
const PARALLEL_ACKS = 6
const MAX_ACK_ATTEMPTS = 4
const DEFAULT_RETRY_SECONDS = 1

const UNREADABLE_TYPES: ReadonlySet<ChannelType> = new Set(['CATEGORY', 'VOICE', 'STAGE'])

/** The newest message of each channel whose acknowledgement was sent or is on its way. */
const lastAcks = new Map<Snowflake, Snowflake>()

onAccountChange(() => lastAcks.clear())

function postAck(channelId: Snowflake, messageId: Snowflake): Promise<void> {
  return api.post(path`/channels/${channelId}/messages/${messageId}/ack`)
}

function needsAck(channelId: Snowflake, messageId: Snowflake): boolean {
  const lastAck = lastAcks.get(channelId)
  if (lastAck === messageId) return false
  const readState = useGatewayStore.getState().readStates[channelId]
  if (!readState) return true
  if (readState.mentionCount > 0) return true
  if (readState.lastReadMessageId && compareIdStrings(readState.lastReadMessageId, messageId) >= 0) return false
  return lastAck === undefined || compareIdStrings(messageId, lastAck) > 0
}

/** Marks a channel as read up to a message, unless the server knows already. After a failure the next call does it. */
export async function ackMessage(channelId: Snowflake, messageId: Snowflake, forced = false): Promise<void> {
  if (messageId.startsWith(LOCAL_ID_PREFIX)) return
  if (!forced && !needsAck(channelId, messageId)) return
  lastAcks.set(channelId, messageId)
  try {
    await postAck(channelId, messageId)
  } catch {
    lastAcks.delete(channelId)
  }
}

/** Lets the channel's next acknowledgement be sent even if it repeats the last one. */
export function forgetAck(channelId: Snowflake): void {
  lastAcks.delete(channelId)
}

function lastMessageId(state: GatewayState, channelId: Snowflake): Snowflake | null {
  return (state.channels[channelId] ?? state.privateChannels[channelId])?.lastMessageId ?? null
}

export function anyUnread(state: GatewayState, channelIds: readonly Snowflake[]): boolean {
  return channelIds.some((id) => hasUnread(lastMessageId(state, id), state.readStates[id]))
}

/** The channels that "mark as read" covers. */
export function readableChannelIds(state: GatewayState, communityId: Snowflake): Snowflake[] {
  return channelsOfCommunity(state.channels, communityId)
    .filter((channel) => !UNREADABLE_TYPES.has(channel.type))
    .map((channel) => channel.id)
}

/** Marks the unread ones of these channels read and settles when all is done. Failures are not reported. */
export async function markChannelsRead(channelIds: readonly Snowflake[]): Promise<void> {
  const state = useGatewayStore.getState()
  const waiting = channelIds.flatMap((id) => {
    const messageId = lastMessageId(state, id)
    return messageId && hasUnread(messageId, state.readStates[id]) ? [{ id, messageId }] : []
  })
  // Ends early when the user signs out, before the rest would go out in another user's name.
  const isCurrent = () => useGatewayStore.getState().me?.id === state.me?.id
  const sendWaiting = async () => {
    while (isCurrent()) {
      const next = waiting.shift()
      if (!next) return
      await ackPatiently(next.id, next.messageId, isCurrent)
    }
  }
  await Promise.all(Array.from({ length: PARALLEL_ACKS }, sendWaiting))
}

/** Waits out the server's rate limit, which a large folder is bound to meet. */
async function ackPatiently(channelId: Snowflake, messageId: Snowflake, isCurrent: () => boolean): Promise<void> {
  for (let attempt = 1; attempt <= MAX_ACK_ATTEMPTS && isCurrent(); attempt++) {
    try {
      return await postAck(channelId, messageId)
    } catch (error) {
      if (!(error instanceof ApiError) || error.status !== 429) return
      const seconds = error.retryAfter ?? DEFAULT_RETRY_SECONDS
      await new Promise((resolve) => setTimeout(resolve, seconds * 1000))
    }
  }
}
