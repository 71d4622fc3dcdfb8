/*
 * Renders the lobby inside the app's test shell, with the real salon store and a spied server API.
 * A test loads a salon, changes members through the store as an update would, and reads the
 * Turkish texts from the page. The texts must be loaded before the first rendering. The last test
 * also depends on the reminder times that outlive a lobby, so it opens the lobby twice.
 */
import type { SalonMember, SalonView } from '@kelva/contract/cinema'
import { act, fireEvent, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ApiError } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { cinemaApi } from '../api'
import { playback, salonMember, salonView } from '../fixtures'
import type { SalonPlayer } from '../players/useSalonPlayer'
import { useSalonStore } from '../salonStore'
import { SalonLobby } from './SalonLobby'

const OWNER = '10'
/**
 * The cast is enough because the lobby reads just these two fields of the player.
 */
const salonPlayer = { durationMs: 3_600_000, error: null } as SalonPlayer

beforeAll(() => ensureNamespaces(['cinema']))

async function open(fields: Partial<SalonView> = {}, userId = OWNER) {
  // The store is filled before rendering, as the lobby draws nothing without a salon. The status
  // 'lobby' replaces the fixture's 'playing', and a test's own fields win over both.
  useSalonStore.getState().load(salonView({ playback: playback({ status: 'lobby' }), ...fields }), userId)
  await openApp(<SalonLobby salonPlayer={salonPlayer} title="Gece" />)
}
/**
 * Wrapped in act so that the redraw is finished before the next assertion.
 */
const update = (...upsert: SalonMember[]) =>
  act(() => useSalonStore.getState().applyMembers({ salonId: '1', upsert, memberCount: 2 }))

test('the start waits for everybody who has no film yet; another film counts as one', async () => {
  await open({ waitForAll: true, members: [salonMember(OWNER), salonMember('11', { readyState: 'loading' })] })
  // Found by its place as the last button, because its label changes from the count to the start.
  const start = () => screen.getAllByRole<HTMLButtonElement>('button').at(-1)!
  expect([start().textContent, start().disabled]).toEqual(['1/2 hazır', true])
  update(salonMember('11', { readyState: 'mismatch', fileDurationMs: 61_000 }))
  expect([start().textContent, start().disabled]).toEqual(['Filmi başlat', false])

  const begin = vi.spyOn(cinemaApi, 'start').mockResolvedValue(undefined)
  await userEvent.click(screen.getByRole('button', { name: 'Hazır olanlarla başla' }))
  await userEvent.click(start())
  expect(begin.mock.calls).toEqual([
    ['1', true],
    ['1', false],
  ])
})

// The expected text runs from the line straight into the badge, since textContent puts no space
// between elements.
test.each<[string, Partial<SalonMember>, string]>([
  ['the same film', { match: 'same_file', subtitleLabel: 'tr' }, 'Dosya seçildi · Altyazı: TürkçeAynı dosya'],
  ['another film', { readyState: 'mismatch', fileDurationMs: 61_000 }, 'Dosyası farklı, süresi 0:01:01Farklı film'],
  ['no copy', { readyState: 'waiting' }, 'Bu dosyanın kendisinde olmadığını söylediDosyası yok'],
  ['a copy after all', { readyState: 'loading' }, 'Dosya kontrol ediliyorKontrol ediliyor'],
])('a member with %s', async (_, fields, text) => {
  await open({ sourceType: 'local_file', members: [salonMember(OWNER), salonMember('11', fields)] })
  // Set in all four cases, yet only the waiting member is shown as having no copy: the other
  // states take precedence.
  act(() => useSalonStore.getState().markNoCopy('11'))
  // The first row is the owner, who is skipped.
  const [, row] = within(screen.getByRole('list', { name: 'Salondakiler' })).getAllByRole('listitem')
  expect(row?.textContent).toContain(text)
})

test('of a showing’s audience only the first are listed', async () => {
  const members = Array.from({ length: 30 }, (_, index) => salonMember(String(index + 10)))
  await open({ type: 'community', members, memberCount: 30 })
  expect(screen.getAllByRole('listitem')).toHaveLength(24)
  screen.getByText('6 kişi daha')
})

test('people who were nudged cannot be nudged again for a minute, also when the lobby is opened again', async () => {
  const waiting = ['21', '22', '23'].map((id) => salonMember(id, { readyState: 'waiting' }))
  // The first reminder succeeds, the second is refused as too early, and later ones fall back to
  // the default success. Hence the toast names 21 and 23 and no error appears.
  const nudge = vi
    .spyOn(cinemaApi, 'nudge')
    .mockResolvedValue(undefined)
    .mockResolvedValueOnce(undefined)
    .mockRejectedValueOnce(new ApiError(429, 'RATE_LIMITED', 'Yavaş.'))
  // The owner is waiting too but is this person, so the button counts 3 and not 4.
  const fields = { members: [salonMember(OWNER, { readyState: 'waiting' }), ...waiting] }
  await open(fields)
  await userEvent.click(screen.getByRole('button', { name: '3 kişiyi dürt' }))
  await screen.findByText('Kişi 21, Kişi 23 dürtüldü')
  expect(screen.queryByText('Yavaş.')).toBeNull()
  expect(nudge.mock.calls.map(([, id]) => id)).toEqual(['21', '22', '23'])

  // Empties the store but not the reminder times, which the second lobby must still respect.
  act(() => useSalonStore.getState().reset())
  await open(fields)
  const asleep = screen.getAllByRole<HTMLButtonElement>('button', { name: '3 kişiyi dürt' }).at(-1)!
  expect(asleep.disabled).toBe(true)
  vi.useFakeTimers({ now: Date.now() + 60_000 })
  // Besides adding a fourth person, this makes the lobby redraw under the new clock, where the
  // earlier times are over.
  update(salonMember('24', { readyState: 'waiting' }))
  fireEvent.click(screen.getAllByRole('button', { name: '4 kişiyi dürt' }).at(-1)!)
  // Three calls from before and one now. The click is not awaited, so the loop has got no further
  // than its first request.
  expect(nudge).toHaveBeenCalledTimes(4)
  vi.useRealTimers()
})
