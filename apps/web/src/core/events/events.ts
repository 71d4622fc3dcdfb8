/** Community events: one event is cached in many lists, so every change is written wherever it is held. */
import { type InfiniteData, type QueryClient, useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { communityKeys } from '../communities/communities'
import type { CommunityHome } from '../communities/communityRecords'
import type { EventCreateRequest, EventUpdateRequest } from '../domain/eventRequests'
import type { HomeData } from '../home/homeRecords'
import type { IsoTime, ScheduledEvent, Snowflake, User } from '../records'
import { api, path } from '../server/api'
import { updateCachedData } from '../server/cachedData'

const LIST_FRESH_MS = 60_000
const PAGE_SIZE = 50

export type EventListStatus = 'upcoming' | 'scheduled' | 'active' | 'completed' | 'cancelled'

export interface EventRange {
  from?: IsoTime
  to?: IsoTime
}

export interface EventListPage {
  events: ScheduledEvent[]
  nextCursor?: string | null
}

export type EventList = InfiniteData<EventListPage, string | undefined>

export interface InterestedUsersPage {
  users: { user: User; nickname: string | null }[]
  next?: string | null
}

export interface InterestAnswer {
  interested: boolean
  interestedCount: number
}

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

// ── Reads ───────────────────────────────────────────────────────────────────────────────────────────────────────────

const listOptions = (
  requestPath: () => string,
  status: EventListStatus,
  interested: boolean,
  range: EventRange | undefined,
  pageSize = PAGE_SIZE,
) => ({
  queryFn: ({ signal, pageParam: cursor }: { signal: AbortSignal; pageParam: string | undefined }) =>
    api.get<EventListPage>(requestPath(), {
      signal,
      query: {
        status,
        interested: interested || undefined,
        from: range?.from,
        to: range?.to,
        cursor,
        limit: pageSize,
      },
    }),
  initialPageParam: undefined as string | undefined,
  getNextPageParam: (page: EventListPage) => page.nextCursor || undefined,
  staleTime: LIST_FRESH_MS,
})

export function useMyEvents(status: EventListStatus, interested: boolean, range?: EventRange, enabled = true) {
  return useInfiniteQuery({
    queryKey: eventKeys.mine(status, interested, range?.from, range?.to),
    ...listOptions(() => '/users/@me/events', status, interested, range),
    enabled,
  })
}

export function useCommunityEvents(
  communityId: Snowflake,
  status: EventListStatus,
  interested: boolean,
  enabled = true,
  range?: EventRange,
  pageSize?: number,
) {
  return useInfiniteQuery({
    queryKey: eventKeys.community(communityId, status, interested, range?.from, range?.to),
    ...listOptions(() => path`/communities/${communityId}/events`, status, interested, range, pageSize),
    enabled,
  })
}

export function useEventDetail(eventId: Snowflake | null | undefined) {
  return useQuery({
    queryKey: eventKeys.one(eventId ?? ''),
    queryFn: ({ signal }) => api.get<ScheduledEvent>(path`/events/${eventId!}`, { signal }),
    enabled: !!eventId,
  })
}

export function useEventInterestedUsers(eventId: Snowflake, enabled = true) {
  return useInfiniteQuery({
    queryKey: eventKeys.interested(eventId),
    queryFn: ({ signal, pageParam: after }) =>
      api.get<InterestedUsersPage>(path`/events/${eventId}/interested`, { signal, query: { after, limit: PAGE_SIZE } }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: (page) => page.next || undefined,
    enabled,
  })
}

/** Nobody can take part in it or change it any more. */
export const isEventOver = ({ status }: Pick<ScheduledEvent, 'status'>): boolean =>
  status === 'COMPLETED' || status === 'CANCELED'

export function flattenEvents(list: EventList | undefined): ScheduledEvent[] {
  return list?.pages.flatMap((page) => page.events) ?? []
}

// ── Writing into the cache ──────────────────────────────────────────────────────────────────────────────────────────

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

/** Takes a deleted event out of every list. Its own page keeps it, to say what became of it. */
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

/** Takes a deleted event out of every list; a page that shows it says what became of it. */
export function showEventDeleted(queryClient: QueryClient, eventId: Snowflake): void {
  removeEventFromCaches(queryClient, eventId)
  updateCachedData<ScheduledEvent>(queryClient, { queryKey: eventKeys.one(eventId) }, (event) => ({
    ...event,
    status: 'CANCELED',
  }))
}

/** An update that keeps what the gateway does not know of this viewer. */
export function mergeEventUpdate(patch: Partial<ScheduledEvent>): EventChange {
  return (event) => ({ ...event, ...patch, me: event.me, interestedSample: event.interestedSample })
}

/** The event as it is cached now; a screen may still hold an older record. */
function findCachedEvent(queryClient: QueryClient, eventId: Snowflake): ScheduledEvent | undefined {
  const one = queryClient.getQueryData<ScheduledEvent>(eventKeys.one(eventId))
  if (one) return one
  for (const queryKey of LIST_KEYS) {
    for (const [, list] of queryClient.getQueriesData<EventList>({ queryKey })) {
      const found = flattenEvents(list).find((event) => event.id === eventId)
      if (found) return found
    }
  }
  const home = queryClient.getQueryData<HomeData>(homeKey)
  const onHome = home ? [...home.upcomingEvents, ...home.active.map((entry) => entry.event)] : []
  return onHome.find((event) => event?.id === eventId) ?? undefined
}

/** Asks for the lists anew that the event may have left or joined. */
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

// ── Writes ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export async function createCommunityEvent(
  queryClient: QueryClient,
  communityId: Snowflake,
  body: EventCreateRequest,
): Promise<ScheduledEvent> {
  const event = await api.post<ScheduledEvent>(path`/communities/${communityId}/events`, body)
  queryClient.setQueryData(eventKeys.one(event.id), event)
  for (const queryKey of [eventKeys.communityAll(communityId), eventKeys.mineAll, homeKey]) {
    void queryClient.invalidateQueries({ queryKey })
  }
  return event
}

/** Puts the server's new record of an event in place of the cached ones. */
async function replaceEvent(queryClient: QueryClient, request: Promise<ScheduledEvent>): Promise<ScheduledEvent> {
  const event = await request
  takeOverEvent(queryClient, event, () => event)
  return event
}

export async function updateCommunityEvent(
  queryClient: QueryClient,
  eventId: Snowflake,
  patch: EventUpdateRequest,
): Promise<ScheduledEvent> {
  return replaceEvent(queryClient, api.patch(path`/events/${eventId}`, patch))
}

export async function startCommunityEvent(queryClient: QueryClient, eventId: Snowflake): Promise<ScheduledEvent> {
  return replaceEvent(queryClient, api.post(path`/events/${eventId}/start`))
}

export async function endCommunityEvent(queryClient: QueryClient, eventId: Snowflake): Promise<ScheduledEvent> {
  return replaceEvent(queryClient, api.post(path`/events/${eventId}/end`))
}

export async function deleteCommunityEvent(
  queryClient: QueryClient,
  event: Pick<ScheduledEvent, 'id' | 'communityId'>,
): Promise<void> {
  await api.delete(path`/events/${event.id}`)
  showEventDeleted(queryClient, event.id)
  void queryClient.invalidateQueries({ queryKey: eventKeys.communityAll(event.communityId) })
}

/** What the user wants of events about which a request is out. There is one at a time: two could overtake each other. */
const wishes = new Map<Snowflake, boolean>()

/** Marks or unmarks the user's interest at once, and takes it back when the server refuses. */
export async function setEventInterest(
  queryClient: QueryClient,
  event: ScheduledEvent,
  interested: boolean,
): Promise<void> {
  const { id } = event
  const current = findCachedEvent(queryClient, id) ?? event
  if (current.me.interested === interested) return
  const writeInterest = (wanted: boolean) => {
    const delta = wanted ? 1 : -1
    // A copy that already says so, because something newer was written, is not counted again.
    updateEventCaches(queryClient, id, (cached) =>
      cached.me.interested === wanted
        ? cached
        : {
            ...cached,
            me: { ...cached.me, interested: wanted },
            interestedCount: Math.max(0, cached.interestedCount + delta),
          },
    )
  }

  writeInterest(interested)
  const isSending = wishes.has(id)
  wishes.set(id, interested)
  // Whoever is sending goes on with the newer wish.
  if (isSending) return

  const requestPath = path`/events/${id}/interested`
  let confirmed = !interested
  try {
    while (wishes.get(id) !== confirmed) {
      const wanted = !confirmed
      const answer = await (wanted ? api.put<InterestAnswer>(requestPath) : api.delete<InterestAnswer>(requestPath))
      confirmed = wanted
      if (wishes.get(id) !== wanted) continue
      updateEventCaches(queryClient, id, (cached) => ({
        ...cached,
        me: { ...cached.me, interested: answer.interested },
        interestedCount: answer.interestedCount,
      }))
    }
  } catch (error) {
    writeInterest(confirmed)
    throw error
  } finally {
    wishes.delete(id)
  }
  for (const queryKey of [
    eventKeys.interested(id),
    eventKeys.mine('upcoming', true),
    eventKeys.community(current.communityId, 'upcoming', true),
  ]) {
    void queryClient.invalidateQueries({ queryKey })
  }
}
