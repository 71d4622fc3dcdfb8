/*
 * Sends gateway events through the dispatcher to the cache listeners, then looks at what they left
 * behind: cached records, invalidation marks and the community's counts in the gateway store.
 * Event 1 starts out in a community list, in the viewer's list and under its own key. Fake timers
 * hold back the delayed recount until a test moves the clock.
 */
import type { ScheduledEvent } from '@kelva/contract/records'
import { QueryClient } from '@tanstack/react-query'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch, onEvents } from '../gateway/gateway'
import { communityOf, partialEvent, readyOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { api } from '../server/api'
import { eventKeys } from './eventCaches'
import { eventCacheListeners } from './eventDispatches'

const listKey = eventKeys.community('5', 'upcoming', false)
const mineKey = eventKeys.mine('upcoming', false)
const event = {
  id: '1',
  communityId: '5',
  status: 'SCHEDULED',
  startsAt: '2027-03-05T17:00:00.000Z',
  community: { id: '5', name: 'Kuzey' },
  channel: { id: '7', name: 'sahne' },
  interestedSample: [{ id: '8' }, { id: '9' }],
  me: { interested: false, canManage: true },
}
let cache: QueryClient
let stop: () => void

beforeEach(() => {
  vi.useFakeTimers()
  // Community 5 must be in the store, because counts for an unknown community are dropped.
  useGatewayStore.getState().apply('READY', readyOf({ communities: [communityOf('5')] }))
  cache = new QueryClient()
  for (const key of [listKey, mineKey])
    cache.setQueryData(key, { pages: [{ events: [event] }], pageParams: [undefined] })
  cache.setQueryData(eventKeys.one('1'), event)
  stop = onEvents(eventCacheListeners(cache))
})
afterEach(() => {
  // The listeners are registered outside the cache, so they have to be taken off before the next
  // test adds its own.
  stop()
  vi.useRealTimers()
})

const hear = (event: string, data: object) => handleDispatch(...partialEvent(event, data))

const shown = () => cache.getQueryData<ScheduledEvent>(eventKeys.one('1'))
const counts = () => {
  const { activeEventsCount, upcomingEventsCount } = useGatewayStore.getState().communities['5']!
  return [activeEventsCount, upcomingEventsCount]
}

test('events without counts lead to one recount over all pages', async () => {
  // The first answer has a cursor and the second has none, which ends the recount: 1 active, and 1
  // + 1 scheduled.
  const get = vi
    .spyOn(api, 'get')
    .mockResolvedValueOnce({ events: [{ status: 'ACTIVE' }, { status: 'SCHEDULED' }], nextCursor: 'next' })
    .mockResolvedValueOnce({ events: [{ status: 'SCHEDULED' }], nextCursor: null })
  hear('EVENT_CREATE', { ...event, id: '2' })
  // This arrives while the recount for the creation still waits, so it starts no other. The two
  // requests expected below are the two pages of one recount.
  hear('EVENT_DELETE', { id: '2', communityId: '5' })
  await vi.advanceTimersByTimeAsync(1000)
  expect(get).toHaveBeenCalledTimes(2)
  expect(counts()).toEqual([1, 2])
})

// The last column tells whether the lists must be read again. The second row gets there by
// comparing start times, the third by its previous status, and the last by the new status alone.
test.each([
  ['a new name leaves the lists as they are', { name: 'Film' }, false],
  ['another time gives it another place in them', { startsAt: '2027-03-06T17:00:00.000Z' }, true],
  ['a start moves the event between lists', { status: 'ACTIVE', previousStatus: 'SCHEDULED' }, true],
  ['an end does so even when nobody says what it was before', { status: 'COMPLETED' }, true],
])('%s', (_, fields, movesLists) => {
  const brought = { activeEventsCount: 3, upcomingEventsCount: 4 }
  // The explicit undefined would wipe the viewer's fields if the merge did not put the cached ones
  // back after the patch.
  hear('EVENT_UPDATE', { ...event, me: undefined, ...fields, counts: brought })
  expect(shown()).toMatchObject({ me: event.me })
  // No screen observes these queries, so invalidating them starts no request and the mark stays
  // readable.
  expect([listKey, mineKey].map((key) => cache.getQueryState(key)?.isInvalidated)).toEqual([movesLists, movesLists])
  expect(counts()).toEqual([3, 4])
})

test("somebody's interest counts for everyone, marks only their own, and renews the list of people", () => {
  const change = { eventId: '1', interestedCount: 7 }
  const peopleKey = eventKeys.interested('1')
  // Only entries that exist can be marked, hence the empty list.
  cache.setQueryData(peopleKey, { pages: [], pageParams: [] })
  hear('EVENT_USER_ADD', { ...change, userId: '9' })
  expect(shown()).toMatchObject({ interestedCount: 7, me: { interested: false } })
  expect(cache.getQueryState(peopleKey)?.isInvalidated).toBe(true)
  // Taking part adds nobody to the sample, but leaving removes the person from it.
  hear('EVENT_USER_REMOVE', { ...change, userId: '9' })
  expect(shown()?.interestedSample).toEqual([{ id: '8' }])
  // User 1 is the viewer here: only the interest changes, and the right to manage stays.
  hear('EVENT_USER_ADD', { ...change, userId: '1' })
  expect(shown()).toMatchObject({ me: { interested: true, canManage: true } })
})

test.each([
  ['a conversation that is closed', 'CHANNEL_DELETE', { id: '9', communityId: null }, false],
  ['a channel that closes to the viewer, with its events', 'CHANNEL_DELETE', { id: '7', communityId: '5' }, true],
  ['a community that the viewer has joined', 'COMMUNITY_CREATE', communityOf('6'), true],
  ['another text about a community', 'COMMUNITY_UPDATE', { id: '5', name: 'Kuzey' }, false],
  ['another name of a community', 'COMMUNITY_UPDATE', { id: '5', name: 'Güney' }, true],
  ['another topic of a channel', 'CHANNEL_UPDATE', { id: '7', communityId: '5', name: 'sahne' }, false],
  ['another name of a channel', 'CHANNEL_UPDATE', { id: '7', communityId: '5', name: 'salon' }, true],
])('%s: the events are read again if it concerns them', (_, name, data, isRead) => {
  hear(name, data)
  // All three keys begin with the same word, so one invalidation reaches the lists and the event's
  // own page.
  for (const key of [eventKeys.one('1'), listKey, mineKey]) {
    expect(cache.getQueryState(key)?.isInvalidated).toBe(isRead)
  }
})
