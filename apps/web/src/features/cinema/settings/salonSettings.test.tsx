/*
 * Tests the salon settings in a small app with two routes, against a pretended server. The patch
 * spy records each change in sent, merges it into server and answers late, which leaves room for
 * quick presses and for changes from other devices. Each test opens the dialog as one member, acts
 * through the visible controls, and checks the store, the sent patches or the address. The parsing
 * of break times is also tested directly.
 */
import type { SalonView } from '@kelva/contract/cinema'
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { cinemaApi, type SalonPatch } from '../api'
import { salonMember, salonView } from '../fixtures'
import { useSalonStore } from '../salonStore'
import { nextMomentAt } from './plannedBreak'
import SalonSettings from './SalonSettings'

const ME = '10'

let server: SalonView
let sent: SalonPatch[]

// Controls are looked up by their translated labels, so the texts have to be loaded before the
// first render.
beforeAll(() => ensureNamespaces(['cinema']))
beforeEach(() => {
  const members = [ME, '11', '12'].map((id) => salonMember(id))
  // The community type brings up the break plan and leads to /c/50/70 on closing; the policy
  // 'selected' shows the people to pick from.
  server = salonView({ type: 'community', communityId: '50', channelId: '70', members, remotePolicy: 'selected' })
  sent = []
  vi.spyOn(cinemaApi, 'patch').mockImplementation(async (_, change) => {
    sent.push(change)
    server = { ...server, ...change }
    // Taken before the wait, so a late answer holds the salon as it was at its own request,
    // without later changes.
    const answer = server
    await new Promise((resolve) => setTimeout(resolve, 20))
    return answer
  })
})

async function open(userId = ME) {
  // The second argument decides who "me" is, and so whether the owner's part appears.
  useSalonStore.getState().load(server, userId)
  return openApp(
    [
      { path: '/cinema/:id', element: <SalonSettings open onOpenChange={() => {}} /> },
      { path: '/c/50/70', element: 'the chat' },
    ],
    '/cinema/1',
  )
}

test('two people picked in quick succession both hold the remote, and a second press removes one', async () => {
  await open()
  fireEvent.click(screen.getByRole('button', { name: 'Kişi 11' }))
  // Sent at once, while the first answer is still 20 ms away.
  fireEvent.click(screen.getByRole('button', { name: 'Kişi 12' }))
  await vi.waitFor(() => expect(useSalonStore.getState().salon?.remoteUserIds).toEqual(['11', '12']))
  fireEvent.click(screen.getByRole('button', { name: 'Kişi 11', pressed: true }))
  await vi.waitFor(() => expect(useSalonStore.getState().salon?.remoteUserIds).toEqual(['12']))
  expect(sent.at(-1)).toEqual({ remotePolicy: 'selected', remoteUserIds: ['12'] })
})

test('a late answer does not undo what another device has changed meanwhile', async () => {
  await open()
  fireEvent.click(screen.getByRole('switch', { name: 'Biri konuşunca filmin sesini kıs' }))
  await vi.waitFor(() => expect(sent).toEqual([{ duckEnabled: false }]))
  // The variable server keeps its old waitForAll, and so does the pending answer; applying that
  // answer whole would undo this change.
  act(() => useSalonStore.getState().applySalon({ ...server, waitForAll: true }))
  // Longer than the 20 ms of the answer, so it has arrived before the check.
  await act(() => new Promise((resolve) => setTimeout(resolve, 40)))
  screen.getByRole('switch', { name: 'Herkes hazır olmadan başlatma', checked: true })
})

test('a refused change is reported and leaves the switch as it was', async () => {
  await open()
  // Replaces just the next call; the rejected change reaches neither sent nor server.
  vi.mocked(cinemaApi.patch).mockRejectedValueOnce(new ApiError(500, 'INTERNAL', 'Sunucu yorgun.'))
  fireEvent.click(screen.getByRole('switch', { name: 'Her 60 dakikada bir ara öner' }))
  await screen.findByText('Sunucu yorgun.')
  screen.getByRole('switch', { name: 'Her 60 dakikada bir ara öner', checked: false })
})

test('a break is planned when its time has been typed, not by the first digit', async () => {
  await open()
  const field = screen.getByLabelText<HTMLInputElement>('Ara saati')
  act(() => field.focus())
  // A time input can report a complete time before typing is finished; 02:00 stands for such a
  // value, and nothing may be sent for it.
  fireEvent.change(field, { target: { value: '02:00' } })
  fireEvent.change(field, { target: { value: '21:45' } })
  expect([field.value, sent]).toEqual(['21:45', []])
  // Somebody else changes the salon meanwhile.
  act(() => useSalonStore.getState().applySalon({ ...server, plannedBreakAt: null, duckEnabled: false }))
  expect(field.value).toBe('21:45')

  // Enter and the blur after it both commit, yet one patch is expected below.
  fireEvent.keyDown(field, { key: 'Enter' })
  act(() => field.blur())
  await vi.waitFor(() => expect(useSalonStore.getState().salon?.plannedBreakMin).toBe(10))
  expect(sent).toEqual([{ plannedBreakAt: nextMomentAt('21:45', Date.now()), plannedBreakMin: 10 }])
  await userEvent.click(screen.getByRole('button', { name: 'Arayı kaldır' }))
  await vi.waitFor(() => expect(field.value).toBe(''))
})

// Now is 5 March 2027, 20:00, as months count from 0. 21:45 is still ahead; 20:00 is not later
// than now, so it moves to the 6th like 19:59. A missing part gives no moment.
test.each([
  ['21:45', new Date(2027, 2, 5, 21, 45)],
  ['20:00', new Date(2027, 2, 6, 20)],
  ['19:59', new Date(2027, 2, 6, 19, 59)],
  ['21:', undefined],
  ['', undefined],
])('at 20:00 a break at "%s" is planned for the next such time', (clock, moment) => {
  expect(nextMomentAt(clock, new Date(2027, 2, 5, 20).getTime())).toBe(moment?.getTime() ?? null)
})

test('a salon that could not be closed is left once it has ended', async () => {
  const { address } = await open()
  // A network failure does not show that the salon is gone, so the dialog stays and its button is
  // pressed again below.
  vi.spyOn(cinemaApi, 'end').mockRejectedValueOnce(new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor.'))
  await userEvent.click(screen.getByRole('button', { name: 'Salonu herkes için kapat' }))
  await userEvent.click(screen.getByRole('button', { name: 'Salonu kapat' }))
  await screen.findByText('Sunucuya ulaşılamıyor.')
  expect(address()).not.toBe('/c/50/70')
  // Another device has closed it meanwhile.
  vi.spyOn(cinemaApi, 'end').mockRejectedValueOnce(new ApiError(404, 'NOT_FOUND', 'Salon yok.'))
  await userEvent.click(screen.getByRole('button', { name: 'Salonu kapat' }))
  await waitFor(() => expect(address()).toBe('/c/50/70'))
})

test('a guest can change only their own settings', async () => {
  await open('11')
  screen.getByRole('dialog', { name: 'Ayarlarım' })
  // Comparing the whole list also proves that none of the owner's switches is shown.
  expect(screen.getAllByRole('switch').map((one) => one.getAttribute('aria-label'))).toEqual([
    'Konuşulurken filmimin sesini kıs',
  ])
  expect(screen.queryByRole('button', { name: 'Salonu herkes için kapat' })).toBeNull()
})
