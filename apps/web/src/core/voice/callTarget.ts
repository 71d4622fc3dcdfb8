/** The link back to the user's present room or call. */

import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../account/accountReset'
import { dmDisplayName } from '../people/conversations'
import { type GatewayState, useGatewayStore } from '../realtime/store'
import type { VoiceSession } from './session'

type Place = Pick<VoiceSession, 'channelId' | 'communityId' | 'isCall'>

/** The session's fields for a room or call, set at the click: all together, or the link back would be wrong. */
export function callPlace(
  channelId: Snowflake,
  communityId = useGatewayStore.getState().channels[channelId]?.communityId ?? null,
): Place {
  return { channelId, communityId, isCall: communityId === null }
}

export function callTargetPath({ channelId, communityId, isCall }: Place): string | null {
  if (!channelId) return null
  return isCall || !communityId ? `/messages/${channelId}` : `/c/${communityId}/${channelId}`
}

/** Pages that are the room of a conversation's calls, by the conversation. */
const useCallRooms = create<Readonly<Record<Snowflake, string>>>()(() => ({}))
onAccountChange(() => useCallRooms.setState({}, true))

/** For conversations whose calls have their own page, such as a team's: from now on the link back opens that page. */
export const placeCallsAt = (channelId: Snowflake, path: string): void => useCallRooms.setState({ [channelId]: path })

/** The page where the user finds the room or call again. */
export function useCallTarget(place: Place): string | null {
  const room = useCallRooms((rooms) => (place.channelId ? rooms[place.channelId] : undefined))
  return room ?? callTargetPath(place)
}

/** Whether a page is the room's own, or below it. */
export function isAtCallTarget(path: string, target: string | null): boolean {
  return Boolean(target) && (path === target || path.startsWith(`${target}/`))
}

let heardBeside: Snowflake | null = null

/** For a page that a conversation shares, as a film: calls are answered there. Returns the function that ends it. */
export function hearCallsHere(channelId: Snowflake): () => void {
  heardBeside = channelId
  return () => {
    if (heardBeside === channelId) heardBeside = null
  }
}

export const isHeardHere = (channelId: Snowflake): boolean => channelId === heardBeside

/** The name of the channel or conversation; empty for one that is not known. */
export function callTargetName(
  { channels, privateChannels, users }: Pick<GatewayState, 'channels' | 'privateChannels' | 'users'>,
  channelId: Snowflake | null,
): string {
  const channel = channelId && channels[channelId]
  if (channel) return channel.name ?? ''
  const conversation = channelId && privateChannels[channelId]
  return conversation ? dmDisplayName(conversation, users, '') : ''
}
