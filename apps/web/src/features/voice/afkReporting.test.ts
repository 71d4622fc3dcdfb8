import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startAfkReporting } from './afkReporting'

/** Each tab has its own document; messages arrive at once. */
class FakeChannel {
  static open = new Set<FakeChannel>()
  onmessage: ((event: { data: unknown }) => void) | null = null
  constructor() {
    FakeChannel.open.add(this)
  }
  postMessage(data: unknown) {
    for (const other of FakeChannel.open) if (other !== this) other.onmessage?.({ data })
  }
  close() {
    FakeChannel.open.delete(this)
  }
}

const stops: (() => void)[] = []

function openTab({ visible = true, coarse = false } = {}) {
  const doc = Object.assign(new EventTarget(), { visibilityState: visible ? 'visible' : 'hidden' })
  const sent: boolean[] = []
  let reconnect = () => {}
  const stop = startAfkReporting({
    send: (_, data) => sent.push((data as { afk: boolean }).afk),
    onReconnect: (callback) => {
      reconnect = callback
      return () => {}
    },
    doc: doc as unknown as Document,
    coarse,
  })
  stops.push(stop)
  const show = (isVisible: boolean) => {
    doc.visibilityState = isVisible ? 'visible' : 'hidden'
    doc.dispatchEvent(new Event('visibilitychange'))
  }
  const atStart = sent.splice(0)
  // From now on the connection has been the same for long.
  reconnect()
  sent.length = 0
  return { atStart, sent, show, stop, reconnect: () => reconnect() }
}

const seconds = (count: number) => vi.advanceTimersByTime(count * 1000)

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 })
  vi.stubGlobal('BroadcastChannel', FakeChannel)
})
afterEach(() => {
  for (const stop of stops.splice(0)) stop()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('a tab hidden for 15 seconds is away until it is shown, also for a new connection', () => {
  const tab = openTab()
  tab.reconnect()
  tab.show(false)
  seconds(14)
  tab.show(true)
  seconds(60)
  expect(tab.sent).toEqual([])
  tab.show(false)
  seconds(15)
  tab.reconnect()
  tab.show(true)
  expect(tab.sent).toEqual([true, true, false])
})

test('a new tab ends the absence that an old one has reported', () => {
  const old = openTab({ visible: false, coarse: true })
  seconds(0)
  expect([old.sent, openTab().atStart]).toEqual([[true], [false]])
  old.show(true)
  expect(old.sent).toEqual([true])
})

test('a return during a lost connection is reported with the next one', () => {
  const tab = openTab({ coarse: true })
  tab.show(false)
  seconds(0)
  tab.show(true)
  tab.sent.length = 0
  tab.reconnect()
  tab.reconnect()
  expect(tab.sent).toEqual([false])
})

test('touch devices report at once, and nothing after the end', () => {
  const tab = openTab({ coarse: true })
  tab.show(false)
  seconds(0)
  expect(tab.sent).toEqual([true])
  tab.stop()
  tab.show(true)
  expect(tab.sent).toEqual([true])
})

test('a visible tab corrects another tab’s report of an absence, as when the user changes tabs on a phone', () => {
  const shown = openTab({ coarse: true })
  const hidden = openTab({ visible: false, coarse: true })
  seconds(0)
  expect([hidden.sent, shown.sent]).toEqual([[true], [false]])
  hidden.show(true)
  expect(hidden.sent).toEqual([true])
})

test('the user is away only when no tab is visible, and back with any of them', () => {
  const first = openTab()
  const second = openTab({ visible: false })
  seconds(60)
  expect(second.sent).toEqual([])
  first.show(false)
  seconds(30)
  expect([...first.sent, ...second.sent]).toEqual([true])
  const silent = first.sent.length ? second : first
  silent.show(true)
  expect(silent.sent).toEqual([false])
})
