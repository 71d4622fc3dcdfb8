/*
 * Renders the playback controls against a real salon store and checks which commands reach the
 * gateway and what the bar shows. Each test loads a salon through open, moves the film with play
 * and lets time pass on fake timers. The gateway's send is replaced by a recorder, so no server
 * answers: a test that needs the film to arrive somewhere has to report that position itself.
 */
import type { SalonView } from '@kelva/contract/cinema'
import { HOUR_MS } from '@kelva/contract/durations'
import { act, fireEvent, screen } from '@testing-library/react'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { gateway } from '../../../core/gateway/gateway'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { openApp } from '../../../shell/testApp'
import { person, playback, salonView } from '../fixtures'
import { createReadings } from '../players/filmReadings'
import type { SalonPlayer } from '../players/useSalonPlayer'
import { useSalonStore } from '../salonStore'
import { PlaybackControls } from './PlaybackControls'

const OWNER = '10'
const GUEST = '11'

let sent: unknown[]
/**
 * Shared by all tests and not reset between them, so a test that depends on the film's position
 * calls play first.
 */
const readings = createReadings()

beforeAll(() => ensureNamespaces(['cinema']))
beforeEach(() => {
  sent = []
  useGatewayStore.setState({ connection: 'connected' })
  // Keeps only command frames: those with a position become a pair such as ['seek', 70_000], the
  // others just their type, such as 'pause'.
  vi.spyOn(gateway, 'send').mockImplementation((_, frame) => {
    const { t, type, positionMs } = frame as Record<string, unknown>
    if (t === 'command') sent.push(positionMs === undefined ? type : [type, positionMs])
  })
})
afterEach(() => {
  vi.useRealTimers()
  useSalonStore.getState().reset()
})

async function open(fields: Partial<SalonView> = {}, { userId = OWNER, durationMs = HOUR_MS as number | null } = {}) {
  useSalonStore.getState().load(salonView(fields), userId)
  const salonPlayer = { durationMs, readings } as Partial<SalonPlayer> as SalonPlayer
  await openApp(<PlaybackControls salonPlayer={salonPlayer} />)
  // Fake timers start only after openApp has resolved, so that its own waiting runs on real time.
  vi.useFakeTimers()
}
const play = (positionMs: number) => act(() => readings.setState({ positionMs }))
const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms))
const bar = (role: 'slider' | 'progressbar' = 'slider') => screen.getByRole(role, { name: 'Film konumu' })
const press = (key: string, repeat = false) => fireEvent.keyDown(bar(), { key, repeat })

test('steps add up while the film is on its way, stay within it, and are never sent faster than the server accepts them', async () => {
  await open()
  play(60_000)
  press('ArrowRight')
  press('ArrowRight')
  press('ArrowRight')
  press('ArrowRight', true)
  // The first step goes out at once: 60 s plus 10 s. The next two raise the target to 90 s, which
  // the bar already shows, while the repeated key event adds nothing.
  expect(sent).toEqual([['seek', 70_000]])
  expect(bar().getAttribute('aria-valuetext')).toBe('0:01:30')
  pass(600)
  // When the pause of 600 ms ends, only the last waiting target is sent; 80_000 was overwritten by
  // 90_000.
  expect(sent).toEqual([
    ['seek', 70_000],
    ['seek', 90_000],
  ])
  // The film has arrived and plays on; the bar follows it again.
  play(90_200)
  play(95_000)
  expect(bar().getAttribute('aria-valuetext')).toBe('0:01:35')
  // Lets the pause after the last seek run out, so that End is sent at once instead of waiting.
  pass(600)
  press('End')
  pass(600)
  press('ArrowRight')
  pass(600)
  press('Home')
  // Skips the two seeks checked above. The step to the right from the end stays at the film's
  // length.
  expect(sent.slice(2)).toEqual([
    ['seek', HOUR_MS],
    ['seek', HOUR_MS],
    ['seek', 0],
  ])
})

test('a place that the server refuses is not shown for ever', async () => {
  await open()
  play(60_000)
  press('Home')
  expect(bar().getAttribute('aria-valuenow')).toBe('0')
  // No reading near 0 ever comes, so after this time the bar gives up the requested place and
  // shows the last reading again, 60 seconds.
  pass(3000)
  expect(bar().getAttribute('aria-valuenow')).toBe('60')
})

test('the film goes to where the pointer releases the bar', async () => {
  await open()
  // Gives the bar a known place, from x = 100 to x = 300. A pointer at 150 is then a quarter of
  // the way along, which is 15 minutes of the hour.
  vi.spyOn(bar(), 'getBoundingClientRect').mockReturnValue({ left: 100, width: 200 } as DOMRect)
  fireEvent.pointerDown(bar(), { button: 0, clientX: 120 })
  fireEvent.pointerMove(bar(), { clientX: 150 })
  // Dragging only moves the shown position; nothing is sent before the release.
  expect([bar().getAttribute('aria-valuetext'), sent]).toEqual(['0:15:00', []])
  // A release far beyond the right edge counts as the end of the film.
  fireEvent.pointerUp(bar(), { button: 0, clientX: 900 })
  expect(sent).toEqual([['seek', HOUR_MS]])
})

// Each row holds a title, the salon's fields, who is looking, and the commands that one click on
// the main button should send.
test.each<[string, Partial<SalonView>, Parameters<typeof open>[1], string[]]>([
  ['the lobby has nothing to play yet', { playback: playback({ status: 'lobby' }) }, {}, []],
  ['the remote is the owner’s alone', { remotePolicy: 'owner' }, { userId: GUEST }, []],
  ['a paused film goes on for everybody', { playback: playback({ status: 'paused' }) }, {}, ['play']],
  ['a countdown can still be stopped', { playback: playback({ status: 'countdown' }) }, {}, ['pause']],
])('%s', async (_, fields, who, commands) => {
  await open(fields, who)
  fireEvent.click(screen.getByRole('button', { name: /İkiniz için/ }))
  expect(sent).toEqual(commands)
  // In these cases the bar is a slider exactly when the click sends a command; otherwise there is
  // nothing to drag.
  expect(screen.queryByRole('slider', { name: 'Film konumu' }) !== null).toBe(commands.length > 0)
})

test('when two people press at the same moment, both get what they saw on the button', async () => {
  await open()
  const button = () => screen.getByRole('button', { name: /İkiniz için/ })
  // The state changes just before the click, as if somebody else had paused first. The click was
  // meant for the old label, so it must not send the opposite command; after 500 ms the button
  // acts on its new label.
  act(() => void useSalonStore.getState().applyState(playback({ seq: 9, status: 'paused' })))
  fireEvent.click(button())
  expect(sent).toEqual([])
  pass(500)
  fireEvent.click(button())
  expect(sent).toEqual(['play'])
})

test('a film of unknown length cannot be sought', async () => {
  await open({}, { durationMs: null })
  screen.getByText('–:––:––')
  // Without a length neither a key nor a pointer position can be turned into a place in the film.
  press('End')
  fireEvent.pointerUp(bar(), { button: 0, clientX: 10 })
  expect(sent).toEqual([])
})

test('the audience of a showing sees where the film is, and who controls it', async () => {
  await open({ type: 'community', remotePolicy: 'owner' }, { userId: GUEST })
  bar('progressbar')
  screen.getByText('Kumanda sende değil')
  expect(screen.queryByRole('button', { name: /oynat|durdur|Ara ver/ })).toBeNull()
})

test('viewers of a shared screen ask for a pause, and set the volume of the stream', async () => {
  await open({ sourceType: 'screen', sourceRef: null }, { userId: GUEST })
  // A muted stream has to read as volume zero on the slider.
  act(() => useVoiceSessionStore.setState({ streamMuted: true }))
  fireEvent.click(screen.getByRole('button', { name: 'Durdurma iste' }))
  expect(sent).toEqual(['pause'])
  expect(screen.getByRole('slider', { name: 'Film sesi' }).getAttribute('aria-valuetext')).toBe('%0')
})

test('a note leads the film to its moment, or says why it cannot', async () => {
  // The second note lies beyond the one-hour film, and its author is not among the members, so its
  // label carries no name.
  const notes = [
    { messageId: '1', mediaTsMs: 65_000, authorId: GUEST, preview: 'bak' },
    { messageId: '2', mediaTsMs: 2 * HOUR_MS, authorId: '99', preview: '' },
  ]
  await open()
  act(() => useSalonStore.getState().setNotes(notes))
  const [first, last] = screen.getAllByRole('button', { name: /notu/ })
  expect([first?.getAttribute('aria-label'), last?.getAttribute('aria-label')]).toEqual([
    "Kişi 11'in notu, 0:01:05",
    '2:00:00 notu',
  ])
  // Two hours of a one-hour film would be 200 %; the mark is held at the end of the bar.
  expect(last?.style.left).toBe('100%')
  fireEvent.click(first!)
  expect(sent).toEqual([['seek', 65_000]])
  // One stop for the Tab key; the arrow keys move on from there, and do not seek.
  act(() => first?.focus())
  // Moving the focus also moves the Tab stop, because the newly focused mark reports itself. The
  // count of sent commands stays at the one seek from the click.
  fireEvent.keyDown(first!, { key: 'ArrowRight' })
  expect(document.activeElement).toBe(last)
  expect([first?.tabIndex, last?.tabIndex, sent.length]).toEqual([-1, 0, 1])

  const { salon, applySalon } = useSalonStore.getState()
  // Takes the remote away from the viewer: somebody else owns the salon and only the owner may
  // steer. The same click now explains itself instead of seeking.
  act(() => applySalon({ ...salon!, owner: person('5'), remotePolicy: 'owner' }))
  fireEvent.click(first!)
  screen.getByText("Not 0:01:05'te. Oraya sarmak için kumanda gerekir.")
  expect(sent).toHaveLength(1)
})
