/*
 * Drives the calendar, the detail panel and the form of events as a user would, within the
 * rendered app. The methods of the api object are replaced by spies, so each test chooses the
 * server's answers and can read what was sent. Before each test the query cache is emptied, a user
 * is signed in and the gateway store receives one community. Elements are found by their Turkish
 * labels, so a changed translation can break a test.
 */
import { DAY_MS } from '@kelva/contract/durations'
import type { ScheduledEvent } from '@kelva/contract/records'
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { eventKeys } from '../../core/events/eventCaches'
import { handleDispatch } from '../../core/gateway/gateway'
import { channelOf, communityOf, ME, readyOf, settingsOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { ApiError, api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../../shell/testApp'
import { EventCalendar } from './browser/EventCalendar'
import { EventDetail } from './detail/EventDetail'
import { EventFormModal } from './form/EventFormModal'

/**
 * A scheduled voice event that begins in one hour, unless the given fields say otherwise. Its
 * channel 51 is not among the channels that the setup below gives to the community, so for the
 * form it is a hidden one.
 */
const eventOf = (id: string, fields: Partial<ScheduledEvent> = {}): ScheduledEvent => ({
  id,
  communityId: '5',
  name: `Etkinlik ${id}`,
  description: '',
  type: 'VOICE',
  status: 'SCHEDULED',
  channelId: '51',
  channel: null,
  location: null,
  startsAt: new Date(Date.now() + 3_600_000).toISOString(),
  endsAt: null,
  coverUrl: null,
  coverArt: null,
  interestedCount: 0,
  interestedSample: [],
  creator: null,
  community: { id: '5', name: 'Sinema', iconUrl: null, iconArt: null },
  me: { interested: false, canManage: true },
  ...fields,
})

beforeAll(() => ensureNamespaces(['events', 'community', 'chat']))
beforeEach(() => {
  // Several tests use an event with id 1, so an earlier test's record would otherwise be shown
  // before the new answer.
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  // The only channel listed here is 52, which the form test later expects as the replacement for
  // 51.
  const channels = [channelOf('5', '52', { type: 'VOICE' })]
  const community = communityOf('5', { ownerId: ME.id, channels })
  useGatewayStore.getState().apply('READY', readyOf({ communities: [community] }))
})

test('an event that is closed to the viewer disappears, although it was loaded before', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue(eventOf('1'))
  await openApp(<EventDetail eventId="1" />)
  await screen.findByRole('heading', { name: 'Etkinlik 1' })
  // From here on requests fail, but the cache still holds the event from the first answer. Only
  // the 404 can make the panel hide it.
  get.mockRejectedValue(new ApiError(404, 'UNKNOWN_EVENT', ''))
  await act(() => queryClient.invalidateQueries({ queryKey: eventKeys.one('1') }))
  await screen.findByText('Etkinlik bulunamadı')
  expect(screen.queryByText('Etkinlik 1')).toBeNull()
})

test('a month that cannot be read reports it above its days, and is filled after the next success', async () => {
  const get = vi.spyOn(api, 'get').mockRejectedValue(new ApiError(400, 'BROKEN', ''))
  const onSelect = vi.fn()
  await openApp(<EventCalendar tab="upcoming" types={new Set()} onSelect={onSelect} />)
  await screen.findByText('Bu ayın etkinlikleri yüklenemedi.')
  // The grid of days must still be drawn beside the error message.
  expect(screen.getAllByRole('row').length).toBeGreaterThan(4)

  const startsAt = new Date().toISOString()
  // Planned for the day after tomorrow but begun now, so it must be placed on today.
  const early = { startsAt: new Date(Date.now() + 2 * DAY_MS).toISOString(), startedAt: startsAt }
  // The answer for completed events holds only event 5, which the other answer contains as well.
  // Counted twice it would make 6, but the cell must say 5.
  get.mockImplementation(async (_, options) => ({
    events: ['1', '2', '3', '4', '5']
      .map((id) => eventOf(id, id === '2' ? early : { startsAt }))
      .slice(options?.query?.status === 'completed' ? 4 : 0),
  }))
  await userEvent.click(screen.getByRole('button', { name: 'Tekrar dene' }))
  const today = await screen.findByRole('cell', { name: / · 5 etkinlik$/ })
  // A day shows three events as buttons and sums up the others: 3 and the 2 in the text below make
  // 5.
  expect(within(today).getAllByRole('button')).toHaveLength(3)
  within(today).getByText('+2 daha')
  await userEvent.click(within(today).getByRole('button', { name: /Etkinlik 2$/ }))
  expect(onSelect).toHaveBeenCalledWith(expect.objectContaining({ id: '2' }))
})

test('a full month is read to its last page, so that its last days are not empty', async () => {
  const now = new Date()
  // Noon in the middle of the current month, in local time, keeps the event on the 15th and away
  // from the edges of the month.
  const startsAt = new Date(now.getFullYear(), now.getMonth(), 15, 12).toISOString()
  // The first page holds event 1 and a cursor, and only a request with a cursor gets event 2. A
  // calendar that stopped after one page would count 1 instead of 2.
  vi.spyOn(api, 'get').mockImplementation(async (_, options) => {
    const { status, cursor } = options?.query ?? {}
    if (status === 'completed') return { events: [] }
    return cursor ? { events: [eventOf('2', { startsAt })] } : { events: [eventOf('1', { startsAt })], nextCursor: 'b' }
  })
  await openApp(<EventCalendar tab="upcoming" types={new Set()} onSelect={vi.fn()} />)
  await screen.findByRole('cell', { name: '15 · 2 etkinlik' })
})

test('renaming an event leaves it in its channel, also a hidden one; a double click sends it once', async () => {
  const event = eventOf('1')
  vi.spyOn(api, 'get').mockResolvedValue(event)
  // Replaced by the promise's own resolve function once the form sends its request, so the test
  // decides when the server answers.
  let answer = (_: unknown) => {}
  const patch = vi
    .spyOn(api, 'patch')
    .mockImplementation(() => new Promise((resolve) => (answer = resolve as typeof answer)))
  const onClose = vi.fn()
  await openApp(<EventFormModal request={{ kind: 'edit', event }} onClose={onClose} />)
  await userEvent.type(await screen.findByLabelText('Etkinlik adı'), '!')
  const save = screen.getByRole('button', { name: 'Değişiklikleri kaydet' })
  // The request is still unanswered during the double click and the click after it, so all three
  // presses fall into the time when the form must not send again.
  await userEvent.dblClick(save)
  await userEvent.click(save)
  // Comparing the whole list of calls also proves that there was just one. The channel is still
  // 51, although the user cannot see it in the list of channels.
  expect(patch.mock.calls).toEqual([
    ['/events/1', expect.objectContaining({ name: 'Etkinlik 1!', channelId: '51', startsAt: event.startsAt })],
  ])
  // The form closes only after this answer.
  await act(async () => answer({ ...event, name: 'Etkinlik 1!' }))
  await waitFor(() => expect(onClose).toHaveBeenCalled())

  // Another type needs another channel.
  await userEvent.click(screen.getByRole('button', { name: 'Geri' }))
  expect(screen.getByLabelText<HTMLSelectElement>('Kanal').value).toBe('51')
  await userEvent.click(screen.getByRole('radio', { name: /^Video/ }))
  expect(screen.getByLabelText<HTMLSelectElement>('Kanal').value).toBe('52')
})

test('the end moves with the start until the user chooses another end; a new time zone moves neither', async () => {
  // Never answers, so the form stays as it was when it was sent.
  const post = vi.spyOn(api, 'post').mockImplementation(() => new Promise(() => {}))
  await openApp(<EventFormModal request={{ kind: 'create', communityId: '5' }} onClose={() => {}} />)
  await userEvent.click(await screen.findByRole('radio', { name: /^Dış etkinlik/ }))
  await userEvent.type(screen.getByLabelText('Konum'), 'Moda{Enter}')
  await userEvent.type(screen.getByLabelText('Etkinlik adı'), 'Piknik')
  const start = screen.getByLabelText(/^Başlangıç/)
  const end = screen.getByLabelText<HTMLInputElement>(/^Bitiş \(/)
  fireEvent.change(start, { target: { value: '2099-05-09T14:00' } })
  // The end follows at two hours after the start: 14:00 gives 16:00.
  expect(end.value).toBe('2099-05-09T16:00')
  // From here on the end is the user's own, so moving the start to 15:00 must leave it at 20:00.
  fireEvent.change(end, { target: { value: '2099-05-09T20:00' } })
  fireEvent.change(start, { target: { value: '2099-05-09T15:00' } })
  // The times were typed for the zone that the form names.
  act(() => handleDispatch('USER_SETTINGS_UPDATE', settingsOf({ timezone: 'America/New_York' })))
  await userEvent.click(screen.getByRole('button', { name: 'Etkinliği oluştur' }))
  // At three hours ahead of UTC, 15:00 and 20:00 become 12:00 and 17:00. Read as New York time,
  // which is four hours behind in May, the start would be 19:00 instead.
  const times = { startsAt: '2099-05-09T12:00:00.000Z', endsAt: '2099-05-09T17:00:00.000Z' }
  expect(post).toHaveBeenCalledWith('/communities/5/events', expect.objectContaining(times))
})

test('for a past event, the server decides and not the form', async () => {
  const event = eventOf('1')
  vi.spyOn(api, 'get').mockResolvedValue(event)
  const patch = vi.spyOn(api, 'patch').mockImplementation(() => new Promise(() => {}))
  await openApp(<EventFormModal request={{ kind: 'edit', event }} onClose={() => {}} />)
  // Moves the start far beyond the end that the cached record receives next.
  fireEvent.change(await screen.findByLabelText(/^Başlangıç/), { target: { value: '2099-05-09T14:00' } })
  // The event is completed while the form is open, and its end is now the old start, long before
  // 2099. The form must send the change all the same.
  act(
    () => void queryClient.setQueryData(eventKeys.one('1'), { ...event, status: 'COMPLETED', endsAt: event.startsAt }),
  )
  await userEvent.click(screen.getByRole('button', { name: 'Değişiklikleri kaydet' }))
  expect(patch).toHaveBeenCalledOnce()
})

test('a double click that starts an event does not end it', async () => {
  vi.spyOn(api, 'get').mockResolvedValue(eventOf('1'))
  const post = vi.spyOn(api, 'post').mockResolvedValue(eventOf('1', { status: 'ACTIVE' }))
  await openApp(<EventDetail eventId="1" />)
  // The click count is set by hand, because the test needs the two halves of a double click to
  // land on different buttons.
  fireEvent.click(await screen.findByRole('button', { name: 'Şimdi başlat' }), { detail: 1 })
  const end = await screen.findByRole('button', { name: 'Etkinliği bitir' })
  // The second half of the double click: the end button has taken the place of the start button
  // and must ignore it.
  fireEvent.click(end, { detail: 2 })
  expect(post.mock.calls).toEqual([['/events/1/start']])
  // A separate single click has a count of 1 and does end the event.
  fireEvent.click(end, { detail: 1 })
  expect(post).toHaveBeenLastCalledWith('/events/1/end')
})

test('an event that was started early tells when it began', async () => {
  // Planned for 10 March at 17:00 UTC but begun on 9 March at 16:30 UTC, which is 19:30 at GMT+3.
  // The panel must show the second.
  const early = { status: 'ACTIVE', startsAt: '2027-03-10T17:00:00Z', startedAt: '2027-03-09T16:30:00Z' } as const
  vi.spyOn(api, 'get').mockResolvedValue(eventOf('1', early))
  await openApp(<EventDetail eventId="1" />)
  await screen.findByText('9 Mart 2027 Salı · 19:30 (GMT+3)')
})
