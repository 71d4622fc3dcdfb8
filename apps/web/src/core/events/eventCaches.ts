/** The caches of events: one is in many lists, so every change is written to each of them. */

import type { CommunityHome } from '@kelva/contract/communities'
import type { HomeData } from '@kelva/contract/home'
import type { ScheduledEvent, Snowflake } from '@kelva/contract/records'
import type { InfiniteData, QueryClient } from '@tanstack/react-query'
import { communityKeys } from '../communities/communities'
import { updateCachedData } from '../server/cachedData'

export type EventListStatus = 'upcoming' | 'scheduled' | 'active' | 'completed' | 'cancelled'

export interface EventListPage {
  events: ScheduledEvent[]
  nextCursor?: string | null
}

export type EventList = InfiniteData<EventListPage, string | undefined>

export const eventKeys = {
  all: ['events'] as const,
  mine: (status: EventListStatus, interested: boolean, from = '', to = '') =>
    ['events', 'mine', status, interested, from, to] as const,
  mineAll: ['events', 'mine'] as const,
  community: (communityId: Snowflake, status: EventListStatus, interested: boolean, from = '', to = '') =>
    ['events', 'community', communityId, status, interested, from, to] as const,
  communityAll: (communityId: Snowflake) => ['events', 'community', communityId] as const,
  one: (eventId: Snowflake) => ['events', 'one', eventId] as const,
  interested: (eventId: Snowflake) => ['events', 'interested', eventId] as const,
}

export const homeKey = ['home'] as const

const LIST_KEYS = [eventKeys.mineAll, ['events', 'community']] as const

export function flattenEvents(list: EventList | undefined): ScheduledEvent[] {
  return list?.pages.flatMap((page) => page.events) ?? []
}

type EventChange = (event: ScheduledEvent) => ScheduledEvent

const has = (events: ScheduledEvent[] | undefined, id: Snowflake) => !!events?.some((event) => event.id === id)

export function updateEventInPages<List extends EventList | undefined>(
  list: List,
  eventId: Snowflake,
  change: EventChange,
): List {
  if (!list?.pages.some((page) => has(page.events, eventId))) return list
  const pages = list.pages.map((page) =>
    has(page.events, eventId)
      ? { ...page, events: page.events.map((event) => (event.id === eventId ? change(event) : event)) }
      : page,
  )
  return { ...list, pages }
}

/** Changes the event that communities show on their home pages; null takes it away. */
function updateCommunityHomes(
  queryClient: QueryClient,
  eventId: Snowflake,
  change: (event: ScheduledEvent) => ScheduledEvent | null,
): void {
  const isHome = ({ queryKey: [area, , part] }: { queryKey: readonly unknown[] }) =>
    area === communityKeys.all[0] && part === 'home'
  updateCachedData<CommunityHome>(queryClient, { predicate: isHome }, (home) =>
    home.upcomingEvent?.id === eventId ? { ...home, upcomingEvent: change(home.upcomingEvent) } : home,
  )
}

/** Changes the event in every list, on its own page and on all home pages. */
export function updateEventCaches(queryClient: QueryClient, eventId: Snowflake, change: EventChange): void {
  for (const queryKey of LIST_KEYS) {
    updateCachedData<EventList>(queryClient, { queryKey }, (list) => updateEventInPages(list, eventId, change))
  }
  updateCachedData<ScheduledEvent>(queryClient, { queryKey: eventKeys.one(eventId) }, change)
  updateCommunityHomes(queryClient, eventId, change)
  updateCachedData<HomeData>(queryClient, { queryKey: homeKey, exact: true }, (home) => {
    const inActive = home.active.some((entry) => entry.event?.id === eventId)
    if (!inActive && !has(home.upcomingEvents, eventId)) return home
    return {
      ...home,
      upcomingEvents: home.upcomingEvents.map((event) => (event.id === eventId ? change(event) : event)),
      active: home.active.map((entry) =>
        entry.event?.id === eventId ? { ...entry, event: change(entry.event) } : entry,
      ),
    }
  })
}

/** Removes a deleted event from every list. Its own page keeps it, to show that it was deleted. */
export function removeEventFromCaches(queryClient: QueryClient, eventId: Snowflake): void {
  for (const queryKey of LIST_KEYS) {
    updateCachedData<EventList>(queryClient, { queryKey }, (list) =>
      list.pages.some((page) => has(page.events, eventId))
        ? {
            ...list,
            pages: list.pages.map((page) => ({
              ...page,
              events: page.events.filter((event) => event.id !== eventId),
            })),
          }
        : list,
    )
  }
  updateCommunityHomes(queryClient, eventId, () => null)
  updateCachedData<HomeData>(queryClient, { queryKey: homeKey, exact: true }, (home) => {
    const inActive = home.active.some((entry) => entry.event?.id === eventId)
    if (!inActive && !has(home.upcomingEvents, eventId)) return home
    return {
      ...home,
      upcomingEvents: home.upcomingEvents.filter((event) => event.id !== eventId),
      active: home.active.filter((entry) => entry.event?.id !== eventId),
    }
  })
}

/** Removes a deleted event from every list; a page that shows it reports the deletion. */
export function showEventDeleted(queryClient: QueryClient, eventId: Snowflake): void {
  removeEventFromCaches(queryClient, eventId)
  updateCachedData<ScheduledEvent>(queryClient, { queryKey: eventKeys.one(eventId) }, (event) => ({
    ...event,
    status: 'CANCELED',
  }))
}

/** An update that keeps the viewer's own fields, which the gateway does not know. */
export function mergeEventUpdate(patch: Partial<ScheduledEvent>): EventChange {
  return (event) => ({ ...event, ...patch, me: event.me, interestedSample: event.interestedSample })
}

/** Every event that some screen has read, in all lists. */
export function cachedEvents(queryClient: QueryClient): ScheduledEvent[] {
  const lists = LIST_KEYS.flatMap((queryKey) => queryClient.getQueriesData<EventList>({ queryKey }))
  const home = queryClient.getQueryData<HomeData>(homeKey)
  const onHome = home ? [...home.upcomingEvents, ...home.active.flatMap(({ event }) => event ?? [])] : []
  return [...lists.flatMap(([, list]) => flattenEvents(list)), ...onHome]
}

/** The event as it is cached now; a screen may still hold an older record. */
export const findCachedEvent = (queryClient: QueryClient, eventId: Snowflake): ScheduledEvent | undefined =>
  queryClient.getQueryData<ScheduledEvent>(eventKeys.one(eventId)) ??
  cachedEvents(queryClient).find(({ id }) => id === eventId)

/** Reloads the lists that the event may have left or joined. */
export function refreshEventLists(queryClient: QueryClient, communityId: Snowflake): void {
  for (const queryKey of [eventKeys.communityAll(communityId), eventKeys.mineAll]) {
    void queryClient.invalidateQueries({ queryKey })
  }
}

/** Writes what a newer record brings. An event that takes place at another time has another place in every list. */
export function takeOverEvent(
  queryClient: QueryClient,
  event: Pick<ScheduledEvent, 'id' | 'communityId' | 'startsAt'>,
  change: EventChange,
): void {
  const known = findCachedEvent(queryClient, event.id)
  updateEventCaches(queryClient, event.id, change)
  if (known && Date.parse(known.startsAt) !== Date.parse(event.startsAt)) {
    refreshEventLists(queryClient, event.communityId)
  }
}
