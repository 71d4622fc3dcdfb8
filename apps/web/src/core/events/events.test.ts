import type { ScheduledEvent, User } from '@kelva/contract/records'
import { QueryClient } from '@tanstack/react-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { useGatewayStore } from '../realtime/store'
import { ApiError, api } from '../server/api'
import { type EventList, eventKeys, flattenEvents, homeKey, mergeEventUpdate, updateEventCaches } from './eventCaches'
import { eventCacheListeners } from './eventDispatches'
import { createCommunityEvent, deleteCommunityEvent, setEventInterest } from './events'

const event = (id: string, fields: Partial<ScheduledEvent> = {}) =>
  ({
    id,
    communityId: '5',
    status: 'SCHEDULED',
    name: 'Film',
    me: { interested: false, canManage: true },
    interestedCount: 0,
    interestedSample: [],
    ...fields,
  }) as unknown as ScheduledEvent

const listKey = eventKeys.community('5', 'upcoming', false)
const otherKey = eventKeys.mine('upcoming', true)
let client: QueryClient

beforeEach(() => {
  client = new QueryClient()
  const page = (...events: ScheduledEvent[]) => ({ pages: [{ events }], pageParams: [undefined] })
  client.setQueryData(listKey, page(event('1'), event('2')))
  client.setQueryData(otherKey, page(event('2')))
  client.setQueryData(eventKeys.one('1'), event('1'))
  client.setQueryData(homeKey, { friends: 3, upcomingEvents: [event('2')], active: [{ event: event('1') }, {}] })
})

/** The event as a list, its own page and the home page show it. */
const copies = (): (ScheduledEvent | undefined)[] => [
  flattenEvents(client.getQueryData<EventList>(listKey)).find(({ id }) => id === '1'),
  client.getQueryData<ScheduledEvent>(eventKeys.one('1')),
  client.getQueryData<{ active: { event?: ScheduledEvent }[] }>(homeKey)!.active[0]?.event,
]
const interest = () => copies().map((copy) => [copy?.me.interested, copy?.interestedCount])
const everywhere = <Value>(value: Value) => [value, value, value]

test('interest shows everywhere at once, and the server corrects the count', async () => {
  const put = vi.spyOn(api, 'put').mockResolvedValue({ interested: true, interestedCount: 9 })
  const untouched = client.getQueryData(otherKey)
  const peopleKey = eventKeys.interested('1')
  client.setQueryData(peopleKey, { pages: [], pageParams: [] })
  const done = setEventInterest(client, event('1'), true)
  expect(interest()).toEqual(everywhere([true, 1]))
  // A second click with the record that the screen drew before the first.
  await setEventInterest(client, event('1'), true)
  await done
  expect(put).toHaveBeenCalledTimes(1)
  expect(interest()).toEqual(everywhere([true, 9]))
  expect(client.getQueryData(otherKey)).toBe(untouched)
  // Both lists depend on who is interested.
  expect([peopleKey, otherKey].map((key) => client.getQueryState(key)?.isInvalidated)).toEqual([true, true])
})

test('refused interest is taken back everywhere', async () => {
  vi.spyOn(api, 'put').mockRejectedValue(new ApiError(403, 'FORBIDDEN', ''))
  await expect(setEventInterest(client, event('1'), true)).rejects.toBeInstanceOf(ApiError)
  expect(interest()).toEqual(everywhere([false, 0]))
})

test('interest that the gateway has reported stays when its answer is lost', async () => {
  let lose = (_: Error) => {}
  vi.spyOn(api, 'put').mockImplementation(() => new Promise((_, reject) => (lose = reject)))
  const done = setEventInterest(client, event('1'), true)
  useGatewayStore.setState({ me: { id: '7' } as User })
  const announce = eventCacheListeners(client).EVENT_USER_ADD
  announce?.({ eventId: '1', userId: '7', interestedCount: 4 })
  lose(new ApiError(0, 'NETWORK', ''))
  await done
  expect(interest()).toEqual(everywhere([true, 4]))
})

test('quick clicks: the requests run one after another, and the last choice counts', async () => {
  const sent: string[] = []
  const answers: (() => void)[] = []
  for (const method of ['put', 'delete'] as const) {
    vi.spyOn(api, method).mockImplementation(() => {
      sent.push(method)
      const answer = { interested: method === 'put', interestedCount: method === 'put' ? 1 : 0 }
      return new Promise((resolve) => answers.push(() => resolve(answer as never)))
    })
  }
  const done = setEventInterest(client, event('1'), true)
  for (const interested of [false, true, false]) await setEventInterest(client, event('1'), interested)
  expect(sent).toEqual(['put'])
  answers[0]?.()
  await vi.waitFor(() => expect(sent).toEqual(['put', 'delete']))
  expect(interest()).toEqual(everywhere([false, 0]))
  answers[1]?.()
  await done
  expect(interest()).toEqual(everywhere([false, 0]))
})

test("an update from the gateway keeps what is the viewer's own", () => {
  updateEventCaches(client, '1', mergeEventUpdate({ name: 'Konser', me: undefined, interestedSample: undefined }))
  for (const copy of copies()) {
    expect(copy).toMatchObject({ name: 'Konser', me: { canManage: true }, interestedSample: [] })
  }
})

test('a deleted event leaves every list, and its own page says so', async () => {
  vi.spyOn(api, 'delete').mockResolvedValue(undefined)
  await deleteCommunityEvent(client, event('1'))
  expect(copies()).toEqual([undefined, expect.objectContaining({ status: 'CANCELED' }), undefined])
  expect(client.getQueryData(homeKey)).toMatchObject({ friends: 3, upcomingEvents: [{ id: '2' }], active: [{}] })
})

test('a new event has its page at once, and the lists are asked for again', async () => {
  vi.spyOn(api, 'post').mockResolvedValue(event('3'))
  await createCommunityEvent(client, '5', { name: 'Film', type: 'VOICE', startsAt: '2026-05-01T10:00:00Z' })
  expect(client.getQueryData(eventKeys.one('3'))).toMatchObject({ id: '3' })
  expect([listKey, otherKey, homeKey].map((key) => client.getQueryState(key)?.isInvalidated)).toEqual(everywhere(true))
})
