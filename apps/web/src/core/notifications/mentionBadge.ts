/** The number of unread mentions, on the window's title and icon. */

import type { ReadState } from '@kelva/contract/records'
import { type GatewayState, useGatewayStore } from '../realtime/store'
import { setAppBadge } from './systemNotifications'

/** The few read states with mentions, cached for each version: channels change with every message, these seldom. */
const mentionsOf = new WeakMap<GatewayState['readStates'], ReadState[]>()

function unreadMentions(readStates: GatewayState['readStates']): ReadState[] {
  let mentions = mentionsOf.get(readStates)
  if (!mentions) {
    mentions = Object.values(readStates).filter(({ mentionCount }) => mentionCount > 0)
    mentionsOf.set(readStates, mentions)
  }
  return mentions
}

export function mentionBadgeCount(state: GatewayState): number {
  const { settings, readStates, channels, privateChannels } = state
  if (settings?.notifications?.unreadBadge === false) return 0
  let count = 0
  for (const { channelId, mentionCount } of unreadMentions(readStates)) {
    if (channels[channelId] || privateChannels[channelId]) count += mentionCount
  }
  return count
}

/** Keeps the badge on the present number. Returns the function that ends it and clears the badge. */
export function watchMentionBadge(): () => void {
  setAppBadge(mentionBadgeCount(useGatewayStore.getState()))
  const unsubscribe = useGatewayStore.subscribe((state, before) => {
    const isSame =
      state.readStates === before.readStates &&
      state.channels === before.channels &&
      state.privateChannels === before.privateChannels &&
      state.settings === before.settings
    if (!isSame) setAppBadge(mentionBadgeCount(state))
  })
  return () => {
    unsubscribe()
    setAppBadge(0)
  }
}
