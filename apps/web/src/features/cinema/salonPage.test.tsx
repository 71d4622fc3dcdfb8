/*
 * Opens `SalonPage` at a real address and checks which view a person gets: the room, the door
 * where people join, or a message that the salon is closed, planned or not found. What
 * `cinemaApi.get` answers decides the first view; store changes and gateway events then move the
 * person between views. The room itself is mocked, so only the choice of the view and the way out
 * of the room are tested.
 */
import type { SalonView } from '@kelva/contract/cinema'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, type MockInstance, onTestFinished, test, vi } from 'vitest'
import { handleDispatch } from '../../core/gateway/gateway'
import { readyOf, userOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { ApiError } from '../../core/server/api'
import { applyPlatformConfig } from '../../core/server/platformConfig'
import * as publicConfig from '../../core/server/publicConfig'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../../shell/testApp'
import { cinemaApi } from './api'
import { playback, salonView } from './fixtures'
import { SalonPage } from './SalonPage'
import { useSalonStore } from './salonStore'

// Vitest moves this call above the imports, so the page already gets the mock. Its text shows
// which salon was opened, and a click on it is the person leaving.
vi.mock('./room/SalonRoom', () => ({
  SalonRoom: ({ salonId, onLeave }: { salonId: string; onLeave: () => void }) => (
    <button type="button" onClick={onLeave}>
      Room {salonId}
    </button>
  ),
}))

const SALON = '1'
const ready = readyOf({ user: userOf('10') })

let get: MockInstance<typeof cinemaApi.get>
const switchCinema = (cinema: boolean) => applyPlatformConfig({ features: { cinema } })
/**
 * The second route catches every other address, so a test can follow the page out of the salon
 * without loading what is there.
 */
const open = () =>
  openApp(
    [
      { path: '/cinema/:salonId', element: <SalonPage /> },
      { path: '*', element: null },
    ],
    `/cinema/${SALON}`,
  )

// The tests look for the Turkish texts themselves, so these must be loaded before a page is shown.
beforeAll(() => ensureNamespaces(['cinema']))
beforeEach(() => {
  act(() => {
    switchCinema(true)
    useGatewayStore.getState().apply('READY', ready)
  })
  // A spy alone would still make the real request, so each test sets an answer before it opens the
  // page.
  get = vi.spyOn(cinemaApi, 'get')
})

/**
 * 20:00 UTC is 23:00 on a Friday in Türkiye; the text expected below names 22:45, a quarter of an
 * hour earlier.
 */
const event = { id: '5', name: 'Gece', startsAt: '2027-01-01T20:00:00Z' }

// Each row changes only some fields of the fixture, whose person is a member. The rows for the
// closed and the planned salon leave `me` alone, and so prove that membership does not open the
// room there.
test.each<[string, Partial<SalonView>, string]>([
  ['a member is in the room', {}, `Room ${SALON}`],
  ['a closed salon says so, to members too', { endedAt: '2027-01-01T10:00:00Z' }, 'Salon kapandı'],
  [
    'a planned showing waits, for members too',
    { playback: playback({ status: 'scheduled' }), event },
    'Gösterim Cuma 22:45 açılır.',
  ],
  ['others are asked in', { me: { member: false }, memberCount: 1 }, 'Salonda 1 kişi var'],
  ['a full salon asks nobody in', { me: { member: false }, maxMembers: 2 }, 'Salon dolu.'],
])('%s', async (_, fields, text) => {
  get.mockResolvedValue(salonView(fields))
  await open()
  await screen.findByText(text, { exact: false })
})

test('after joining, the person is inside; a refusal is shown in the words of the server', async () => {
  get.mockResolvedValue(salonView({ me: { member: false }, memberCount: 1 }))
  const join = vi.spyOn(cinemaApi, 'join').mockRejectedValueOnce(new ApiError(403, 'FORBIDDEN', 'Olmaz.'))
  await open()
  const button = await screen.findByRole('button', { name: 'Salona katıl' })
  await userEvent.click(button)
  await screen.findByText('Olmaz.')
  // `get` still answers with a view of a non-member, so the room can only appear because of the
  // view that `join` returns.
  join.mockResolvedValueOnce(salonView())
  await userEvent.click(button)
  await screen.findByText(`Room ${SALON}`)
})

test('a salon that closes leads back to its chat; a place that was lost leads to the door', async () => {
  get.mockResolvedValue(salonView())
  const app = await open()
  await screen.findByText(`Room ${SALON}`)

  // Set before the removal, so that a request caused by it already gets the view of somebody
  // outside.
  get.mockResolvedValue(salonView({ me: { member: false }, memberCount: 1 }))
  act(() => useSalonStore.getState().applyMembers({ salonId: SALON, remove: ['10'], memberCount: 1 }))
  await screen.findByRole('button', { name: 'Salona katıl' })

  // The person is in the salon again from another device, which no event reports.
  get.mockResolvedValue(salonView())
  act(() => handleDispatch('READY', ready))
  await screen.findByText(`Room ${SALON}`)
  act(() => useSalonStore.getState().end('owner'))
  await userEvent.click(await screen.findByRole('button', { name: 'Sohbete dön' }))
  // The chat is the channel of the salon, 9 in the fixture.
  expect(app.address()).toBe('/messages/9')
})

test('the door is hidden while a person leaves, and is there again if they come back', async () => {
  get.mockResolvedValue(salonView())
  await open()
  const room = await screen.findByText(`Room ${SALON}`)
  // The request to leave fails, so the person may still count as inside for the server while the
  // page is on its way out.
  vi.spyOn(cinemaApi, 'leave').mockRejectedValue(new ApiError(0, 'NETWORK', ''))
  get.mockResolvedValue(salonView({ me: { member: false }, memberCount: 1 }))
  // Only switched on once the room is there. From here on the test uses direct clicks and
  // immediate queries, as `userEvent` and the `findBy` queries wait on timers.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  act(() => room.click())
  act(() => useSalonStore.getState().applyMembers({ salonId: SALON, remove: ['10'], memberCount: 1 }))
  await act(() => vi.advanceTimersByTimeAsync(1000))
  // One second after the click the room still stands, although the store no longer has the person
  // as a member. After 2.5 seconds in all, the door has replaced it.
  expect(room.isConnected).toBe(true)
  await act(() => vi.advanceTimersByTimeAsync(1500))
  screen.getByRole('button', { name: 'Salona katıl' })
})

test('of several requests for the door the newest counts, and a failed one is repeated', async () => {
  const answers: ((view: SalonView) => void)[] = []
  get.mockRejectedValueOnce(new ApiError(0, 'NETWORK', ''))
  await open()
  await screen.findByRole('heading', { name: 'Salon bulunamadı' })
  get.mockResolvedValueOnce(salonView({ me: { member: false }, memberCount: 1 }))
  // A new session repeats the request that failed.
  act(() => handleDispatch('READY', ready))
  await screen.findByText('Salonda 1 kişi var', { exact: false })

  // From here requests stay open. Both events below must start one of their own, or the call of
  // `answers[1]` would throw.
  get.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  act(() => handleDispatch('CINEMA_CHANNEL_UPDATE', { channelId: '9', salon: null }))
  act(() => handleDispatch('READY', ready))
  await act(async () => answers[0]!(salonView({ me: { member: false }, memberCount: 2 })))
  await act(async () => answers[1]!(salonView({ endedAt: '2027-01-01T10:00:00Z' })))
  await screen.findByText('Salon kapandı')
})

test('an answer for a salon that was left changes nothing', async () => {
  const answers: ((view: SalonView) => void)[] = []
  get.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const app = await open()
  await app.go('/cinema/901')
  // The first salon's answer arrives after the address has changed to 901. It must not reach the
  // store, where it would take the place of the salon now being opened.
  await act(async () => answers[0]!(salonView()))
  expect(useSalonStore.getState().salon).toBeNull()
  await act(async () => answers[1]!(salonView({ id: '901', playback: playback({ salonId: '901' }) })))
  await screen.findByText('Room 901')
})

test('cinema counts as switched off only when the platform has said so', async () => {
  switchCinema(false)
  let answer = (_: object) => {}
  // The config stays unanswered until the test calls `answer`. The promise assigns it at once, so
  // the empty function above is never the one called.
  vi.spyOn(publicConfig, 'readPublicConfig').mockReturnValue(new Promise((resolve) => (answer = resolve)))
  get.mockResolvedValue(salonView())
  await open()
  // While the platform has not answered, the page loads the salon as usual and does not say that
  // cinema is off. An answer that does not mention cinema is then enough to say so.
  await waitFor(() => expect(useSalonStore.getState().salon).not.toBeNull())
  expect(screen.queryByText('Sinema salonu kapalı')).toBeNull()
  await act(async () => answer({}))
  await screen.findByText('Sinema salonu kapalı')
})
