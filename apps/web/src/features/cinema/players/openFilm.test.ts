import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { gateway, handleDispatch } from '../../../core/gateway/gateway'
import { readyOf } from '../../../core/realtime/fixtures'
import { cinemaApi, type ReadyReport } from '../api'
import { playback, salonView } from '../fixtures'
import { useSalonStore } from '../salonStore'
import { createReadings } from './filmReadings'
import { type FilmState, NO_FILM, openFilm } from './openFilm'

let answers: (Response | null)[] = []
let reports: ReadyReport[] = []
let film: FilmState
let close = () => {}

const config = (cinema: Record<string, unknown>) => new Response(JSON.stringify({ cinema }))
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms)

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] })
  // A page requests it once, so the first test sees the failure and the others have the configuration.
  vi.stubGlobal('fetch', async () => {
    const answer = answers.shift()
    if (!answer) throw new TypeError('No connection')
    return answer
  })
  vi.spyOn(gateway, 'send').mockImplementation(() => {})
  reports = []
  vi.spyOn(cinemaApi, 'ready').mockImplementation(async (_, report) => void reports.push(report))
  film = NO_FILM
})

afterEach(() => {
  close()
  useSalonStore.getState().reset()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

function open(userId: string, view = salonView()) {
  useSalonStore.getState().load(view, userId)
  const readings = createReadings()
  close = openFilm({
    salonId: view.id,
    source: { type: 'youtube', ref: 'abcdefghijk' },
    title: 'Film',
    host: document.createElement('div'),
    readings,
    publish: (change) => {
      film = { ...film, ...change }
    },
  })
  return readings
}

test('without the configuration the film reports it, and is loaded with the next connection', async () => {
  answers = [new Response('', { status: 503 })]
  open('10')
  await wait(10)
  expect([film.error, film.player, reports]).toEqual(['unknown', null, []])
  answers = [config({ youtube: 'fake' })]
  handleDispatch('READY', readyOf())
  await wait(100)
  expect(film).toMatchObject({ error: null, durationMs: 600_000 })
  expect(reports).toEqual([{ readyState: 'loading' }, { readyState: 'ready', durationMs: 600_000 }])
})

test('only the owner reports the length of the film, and only once', async () => {
  open('11')
  await wait(100)
  expect(reports.at(-1)).toEqual({ readyState: 'ready' })
  close()
  open('10', salonView({ durationMs: 90_000 }))
  await wait(100)
  expect(reports.at(-1)).toEqual({ readyState: 'ready' })
})

test('the film follows the salon until it is closed', async () => {
  const readings = open('11', salonView({ playback: playback({ status: 'paused', positionMs: 5000 }) }))
  await wait(600)
  expect(readings.getState()).toEqual({ positionMs: 5000, driftMs: null, buffering: false })
  const { player } = film
  useSalonStore.getState().applyState(playback({ seq: 2, positionMs: 5000, refServerTs: Date.now() }))
  await wait(3000)
  expect(player?.playing()).toBe(true)
  expect(readings.getState().positionMs).toBeGreaterThan(7500)
  close()
  useSalonStore.getState().applyState(playback({ seq: 3, positionMs: 90_000, refServerTs: Date.now() }))
  expect([film, player?.positionMs()]).toEqual([NO_FILM, expect.closeTo(8000, -3)])
})
