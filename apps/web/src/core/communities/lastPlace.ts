/** The place where a community was left, and where it opens again. */

import type { Snowflake } from '@kelva/contract/records'
import { useEffect } from 'react'
import { getLastChannel, saveLastChannel } from '../frame/uiPrefs'
import { useGatewayStore } from '../realtime/store'

/** A channel or one of its threads. What follows names a message, which nobody wants to be led back to. */
const PLACE = /^\/c\/(\d+)\/(\d+)(?:\/threads\/\d+)?(?=\/|$)/

/** Remembers the last channel read in each community. */
export function useRememberedPlace(pathname: string) {
  const [place, communityId = '', channelId = ''] = PLACE.exec(pathname) ?? []
  const isKnown = useGatewayStore((state) => state.channels[channelId]?.communityId === communityId)
  useEffect(() => {
    if (place && isKnown) saveLastChannel(communityId, place)
  }, [place, communityId, isKnown])
}

/** The address of a community's entrance: the last place there, or its home page when that channel is gone. */
export function communityEntrance(communityId: Snowflake): string {
  const [place, , channelId = ''] = PLACE.exec(getLastChannel(communityId) ?? '') ?? []
  const isThere = useGatewayStore.getState().channels[channelId]?.communityId === communityId
  return place && isThere ? place : `/c/${communityId}`
}
