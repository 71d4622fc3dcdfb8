/** What gateway events do to cached events, and to the counts that communities show of theirs. */

import type { ScheduledEvent, Snowflake } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { changeGatewayState } from '../realtime/store'
import { api, path } from '../server/api'
import {
  type EventListPage,
  eventKeys,
  homeKey,
  mergeEventUpdate,
  refreshEventLists,
  showEventDeleted,
  takeOverEvent,
  updateEventCaches,
} from './eventCaches'
import { isEventOver } from './events'

const RECOUNT_DELAY_MS = 1000
const RECOUNT_PAGES = 3
const PAGE_SIZE = 50

export interface EventCounts {
  activeEventsCount: number
  upcomingEventsCount: number
}

interface InterestChange {
  eventId: Snowflake
  userId: Snowflake
  interestedCount: number
}

type EventPayload = ScheduledEvent & { counts?: EventCounts; previousStatus?: ScheduledEvent['status'] }

const recounts = new Map<Snowflake, ReturnType<typeof setTimeout>>()

/** Applies one dispatch to everything that is cached of events; other dispatches change nothing. */
export function applyEventDispatch(cache: QueryClient, name: string, data: unknown, ownUserId?: Snowflake): void {
  const refresh = (...keys: (readonly unknown[])[]) => {
    for (const queryKey of keys) void cache.invalidateQueries({ queryKey })
  }
  switch (name) {
    case 'EVENT_CREATE': {
      const { communityId, counts } = data as EventPayload
      refreshEventLists(cache, communityId)
      updateEventCounts(communityId, counts)
      break
    }
    case 'EVENT_UPDATE': {
      const { counts, previousStatus, ...event } = data as EventPayload
      takeOverEvent(cache, event, mergeEventUpdate(event))
      const hasMoved = previousStatus ? previousStatus !== event.status : isEventOver(event)
      if (hasMoved) refreshEventLists(cache, event.communityId)
      updateEventCounts(event.communityId, counts)
      break
    }
    case 'EVENT_DELETE': {
      const { id, communityId, counts } = data as EventPayload
      showEventDeleted(cache, id)
      updateEventCounts(communityId, counts)
      break
    }
    case 'EVENT_USER_ADD':
    case 'EVENT_USER_REMOVE': {
      const { eventId, userId, interestedCount } = data as InterestChange
      const me = userId === ownUserId ? { interested: name === 'EVENT_USER_ADD' } : {}
      updateEventCaches(cache, eventId, (event) => ({ ...event, interestedCount, me: { ...event.me, ...me } }))
      refresh(eventKeys.interested(eventId))
      break
    }
    case 'COMMUNITY_DELETE':
      refresh(eventKeys.mineAll, homeKey)
      break
    // Also sent when a channel opens or closes to the viewer, and its events come and go with it.
    case 'CHANNEL_CREATE':
    case 'CHANNEL_DELETE':
      if ((data as { communityId: Snowflake | null }).communityId) refresh(eventKeys.all)
  }
}

/** Takes over counts that an event brought; without them, counts anew once a burst of events is over. */
export function updateEventCounts(communityId: Snowflake, counts?: EventCounts): void {
  if (counts) writeCounts(communityId, counts)
  if (counts || recounts.has(communityId)) return
  const recount = () => {
    recounts.delete(communityId)
    // The next event counts again.
    recountCommunityEvents(communityId).catch(() => {})
  }
  recounts.set(communityId, setTimeout(recount, RECOUNT_DELAY_MS))
}

export async function recountCommunityEvents(communityId: Snowflake): Promise<void> {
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
    if (community.activeEventsCount === activeEventsCount && community.upcomingEventsCount === upcomingEventsCount) {
      return
    }
    change.put('communities', communityId, { ...community, activeEventsCount, upcomingEventsCount })
  })
}
