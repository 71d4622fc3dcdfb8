/** How gateway events change cached events, and the counts that communities show. */

import type { GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { EventCounts, ScheduledEvent, Snowflake } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import type { EventListeners } from '../gateway/gateway'
import { changeGatewayState, useGatewayStore } from '../realtime/store'
import { api, path } from '../server/api'
import {
  cachedEvents,
  type EventListPage,
  eventKeys,
  homeKey,
  mergeEventUpdate,
  refreshEventLists,
  showEventDeleted,
  takeOverEvent,
  updateEventCaches,
} from './eventCaches'
import { hearInterest, isEventOver } from './events'

const RECOUNT_DELAY_MS = 1000
/**
 * With 50 events to a page, a recount takes in 150 events at most.
 */
const RECOUNT_PAGES = 3
const PAGE_SIZE = 50

/**
 * Holds a timer only while it waits, so that a community has one pending recount at a time.
 */
const recounts = new Map<Snowflake, ReturnType<typeof setTimeout>>()

/** Listeners that keep all cached events up to date. */
export function eventCacheListeners(cache: QueryClient): EventListeners {
  // Each key works as a prefix: the key of all events covers lists, single events and interested
  // people. The home page lies outside it and has to be named separately.
  const refresh = (...keys: (readonly unknown[])[]) => {
    for (const queryKey of keys) void cache.invalidateQueries({ queryKey })
  }
  const changeInterest =
    (interested: boolean) =>
    ({ eventId, userId, interestedCount }: GatewayEvents['EVENT_USER_ADD']) => {
      // The same gateway event tells of the viewer's own interest, perhaps given on another
      // device, and of other people's.
      const isMe = userId === useGatewayStore.getState().me?.id
      if (isMe) hearInterest(eventId, interested)
      // Empty for other people, so that the merge below leaves the viewer's own interest as it
      // was.
      const me = isMe ? { interested } : {}
      // The count is taken as a total and not added up, so hearing the same event twice does no
      // harm. A newcomer is known by id only, which is not enough for the sample; the list of
      // people is read again instead.
      updateEventCaches(cache, eventId, (event) => ({
        ...event,
        interestedCount,
        interestedSample: interested
          ? event.interestedSample
          : event.interestedSample.filter(({ id }) => id !== userId),
        me: { ...event.me, ...me },
      }))
      refresh(eventKeys.interested(eventId))
    }
  // Also sent when a channel opens or closes to the viewer, and its events come and go with it.
  const onChannel = ({ communityId }: { communityId: Snowflake | null }) => {
    // A conversation outside communities has no community id, and no events hang on it.
    if (communityId) refresh(eventKeys.all)
  }
  /** Events carry the names of their places. */
  const onName =
    (kind: 'community' | 'channel') =>
    ({ id, name }: { id: Snowflake; name?: string | null }) => {
      // An event without a channel never matches, since its missing place has no id.
      const isOld = ({ [kind]: place }: ScheduledEvent) => place?.id === id && place.name !== name
      // Updates also come for other fields, such as a topic. Comparing names first avoids reading
      // everything again when no cached event shows an outdated one.
      if (name && cachedEvents(cache).some(isOld)) refresh(eventKeys.all, homeKey)
    }
  return {
    // The new event is not inserted by hand: the server decides which lists it belongs to and
    // where.
    EVENT_CREATE({ communityId, counts }) {
      refreshEventLists(cache, communityId)
      updateEventCounts(communityId, counts)
    },
    // Counts and previous status are split off so that they do not end up in the cached record.
    EVENT_UPDATE({ counts, previousStatus, ...event }) {
      takeOverEvent(cache, event, mergeEventUpdate(event))
      // Without a previous status, only an event that is over counts as moved. A changed start
      // time has already refreshed the lists in the call above.
      const hasMoved = previousStatus ? previousStatus !== event.status : isEventOver(event)
      if (hasMoved) refreshEventLists(cache, event.communityId)
      updateEventCounts(event.communityId, counts)
    },
    EVENT_DELETE({ id, communityId, counts }) {
      showEventDeleted(cache, id)
      updateEventCounts(communityId, counts)
    },
    EVENT_USER_ADD: changeInterest(true),
    EVENT_USER_REMOVE: changeInterest(false),
    // Somebody who comes back may have lists from before.
    COMMUNITY_CREATE: () => refresh(eventKeys.all, homeKey),
    COMMUNITY_DELETE: () => refresh(eventKeys.mineAll, homeKey),
    COMMUNITY_UPDATE: onName('community'),
    CHANNEL_UPDATE: onName('channel'),
    CHANNEL_CREATE: onChannel,
    CHANNEL_DELETE: onChannel,
  }
}

/** Takes the counts from an event; without them, requests new ones after a burst of events. */
export function updateEventCounts(communityId: Snowflake, counts?: EventCounts): void {
  if (counts) writeCounts(communityId, counts)
  // A waiting recount will cover this event too. Its timer is not extended, so a long burst cannot
  // put it off.
  if (counts || recounts.has(communityId)) return
  const recount = () => {
    // Cleared before the request begins, so an event that arrives during the request can schedule
    // another recount.
    recounts.delete(communityId)
    // The next event counts again.
    recountCommunityEvents(communityId).catch(() => {})
  }
  recounts.set(communityId, setTimeout(recount, RECOUNT_DELAY_MS))
}

export async function recountCommunityEvents(communityId: Snowflake): Promise<void> {
  // Written to the store only after the last page, so a failed request leaves the old counts in
  // place.
  const counts = { activeEventsCount: 0, upcomingEventsCount: 0 }
  let cursor: string | undefined
  for (let page = 0; page < RECOUNT_PAGES; page++) {
    const { events, nextCursor } = await api.get<EventListPage>(path`/communities/${communityId}/events`, {
      query: { status: 'upcoming', limit: PAGE_SIZE, cursor },
    })
    for (const { status } of events) {
      if (status === 'ACTIVE') counts.activeEventsCount++
      if (status === 'SCHEDULED') counts.upcomingEventsCount++
    }
    if (!nextCursor) break
    cursor = nextCursor
  }
  writeCounts(communityId, counts)
}

function writeCounts(communityId: Snowflake, { activeEventsCount, upcomingEventsCount }: EventCounts): void {
  changeGatewayState((change) => {
    const community = change.state.communities[communityId]
    if (!community) return
    // Equal counts write nothing, which spares a new community object and the updates that would
    // follow from it.
    if (community.activeEventsCount === activeEventsCount && community.upcomingEventsCount === upcomingEventsCount) {
      return
    }
    change.put('communities', communityId, { ...community, activeEventsCount, upcomingEventsCount })
  })
}
