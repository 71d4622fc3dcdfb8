/*
 * Drives the notices of the stage through the salon store and checks the Turkish texts that
 * appear. Each test starts with a newly loaded salon at a fixed time, and the server clock is made
 * to follow the fake timers, so that moments in a state and the time that passes agree. States go
 * in through `film` and time through `pass`, both inside `act`, so the screen is up to date when
 * it is read.
 */
import type { Playback } from '@kelva/contract/cinema'
import { act, screen } from '@testing-library/react'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { cinemaClock } from '../clock'
import { playback, salonMember, salonView } from '../fixtures'
import { useSalonStore } from '../salonStore'
import { BufferingWait, CommandCorner, Countdown } from './StageNotices'

const ME = '10'
const OTHER = '11'
const NOW = new Date('2027-01-01T20:00:00Z').getTime()

/** The next state of the film, `ms` from now. */
function film(fields: Partial<Playback>, startsIn = 0) {
  // The number has to rise with each state, because `useCommandNotice` ignores one that is not
  // newer than the last.
  const seq = (useSalonStore.getState().playback?.seq ?? 0) + 1
  // `fields` comes last, so a test can replace the start as well as anything else.
  act(() => void useSalonStore.getState().applyState(playback({ seq, refServerTs: Date.now() + startsIn, ...fields })))
}
/**
 * The async variant also lets pending promises finish between the timers.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

// This runs before the first `beforeEach`, so the texts and the app load with real timers.
beforeAll(async () => {
  await ensureNamespaces(['cinema'])
  await openApp(null)
})
beforeEach(() => {
  vi.useFakeTimers({ now: NOW })
  // `Date.now()` is read at each call, so the server's time moves on with `pass`.
  vi.spyOn(cinemaClock, 'serverNow').mockImplementation(() => Date.now())
  useSalonStore.getState().load(salonView({ serverNow: NOW }), ME)
})
afterEach(() => vi.useRealTimers())

test('the commands of others are shown for a while, each for its full time', async () => {
  await openApp(<CommandCorner />)
  // The state that was loaded with the salon is only the starting point for later ones and gives
  // no notice.
  expect(screen.queryByRole('status')).toBeNull()
  film({ command: 'pause', actorId: ME, status: 'paused' })
  expect(screen.queryByRole('status')).toBeNull()

  // 725,000 ms are 12 minutes and 5 seconds, which reads as 0:12:05.
  film({ command: 'play', actorId: OTHER, positionMs: 725_000 })
  expect(screen.getByRole('status').textContent).toContain("Kişi 11 filmi devam ettirdi0:12:05'ten · ikinizde birden")
  await pass(3000)
  film({ command: 'seek', actorId: OTHER, positionMs: 60_000 })
  // Members who come or go meanwhile do not change it.
  act(() => useSalonStore.getState().applyMembers({ salonId: '1', upsert: [salonMember('12')], memberCount: 3 }))
  // By now 7400 ms have passed since the first notice but only 4400 since the second. Had the
  // first timer of 4500 ms gone on, the text would be gone.
  await pass(4400)
  screen.getByText("Kişi 11 0:01:00'e sardı")
  // At 4600 ms the second notice is past its own 4500.
  await pass(200)
  expect(screen.queryByRole('status')).toBeNull()
})

test('a film that goes on without somebody does not claim that everybody was ready', async () => {
  await openApp(<CommandCorner />)
  const wait: Partial<Playback> = { status: 'paused', reason: 'buffering', waitUntil: NOW + 20_000 }
  film(wait)
  // This resume comes long before `waitUntil`, so everybody counts as ready.
  film({ command: 'resume' }, 300)
  screen.getByText('Herkes hazır, film devam ediyor')
  film(wait)
  // Now the wait runs out first, and the same command has to read differently.
  await pass(20_000)
  film({ command: 'resume' }, 300)
  screen.getByText('Film devam ediyor')
})

test('a start is counted down, and the short delay of every play command is not', async () => {
  await openApp(<Countdown />)
  const count = () => screen.queryByRole('status')?.textContent ?? null
  film({ status: 'countdown' }, 3000)
  const seen = []
  // The count is read before each second passes, so with 3, 2, 1 and 0 seconds left.
  for (let second = 0; second < 4; second++) {
    seen.push(count())
    await pass(1000)
  }
  expect(seen).toEqual(['3', '2', '1', null])
  // The film starts 300 ms from now, which would round up to a 1 if the lead were counted.
  film({ command: 'play' }, 300)
  expect(count()).toBeNull()
})

test('a pause for a member who loads shows their name, and how long it lasts at most', async () => {
  await openApp(<BufferingWait />)
  const pause = { status: 'paused', reason: 'buffering' } as const
  film({ ...pause, waitingFor: [OTHER], waitUntil: NOW + 20_000 })
  expect(screen.getByRole('status').textContent).toBe('Kişi 11 bekleniyor: filmi yükleniyor · en fazla 20 sn')
  // No member has the id 77 and no end of the wait is given, so both the name and the limit fall
  // away.
  film({ ...pause, waitingFor: ['77'] })
  expect(screen.getByRole('status').textContent).toBe('Biri bekleniyor: filmi yükleniyor')
  film({ command: 'resume' })
  expect(screen.queryByRole('status')).toBeNull()
})
