import { expect, test, vi } from 'vitest'
import { createLongPress, createSwipe, type SwipeOptions } from './gestures'

const at = (clientX: number, clientY = 0, pointerId = 1, pointerType = 'touch') => ({
  clientX,
  clientY,
  pointerId,
  pointerType,
})

function press() {
  vi.useFakeTimers()
  const calls = { onLongPress: vi.fn(), onCancel: vi.fn() }
  return { ...calls, press: createLongPress(calls) }
}

test('a finger held still fires once and swallows exactly one click', () => {
  const { press: recogniser, onLongPress, onCancel } = press()
  recogniser.down(at(0))
  recogniser.move(at(10))
  recogniser.move(at(90, 0, 2))
  vi.advanceTimersByTime(500)
  recogniser.up()
  expect(onLongPress).toHaveBeenCalledTimes(1)
  expect(onCancel).not.toHaveBeenCalled()
  expect([recogniser.consumeClick(), recogniser.consumeClick()]).toEqual([true, false])
  vi.useRealTimers()
})

test('a mouse, a moving finger and a short tap never fire', () => {
  const { press: recogniser, onLongPress, onCancel } = press()
  recogniser.down(at(0, 0, 1, 'mouse'))
  vi.advanceTimersByTime(1000)
  recogniser.down(at(0))
  recogniser.move(at(11))
  recogniser.down(at(0))
  recogniser.up()
  vi.advanceTimersByTime(1000)
  expect(onLongPress).not.toHaveBeenCalled()
  expect(onCancel).toHaveBeenCalledTimes(2)
  expect(recogniser.consumeClick()).toBe(false)
  vi.useRealTimers()
})

function swipe(options: Partial<SwipeOptions>) {
  let time = 0
  const onMove = vi.fn()
  const onEnd = vi.fn()
  const recogniser = createSwipe({ axis: 'x', now: () => time, onMove, onEnd, ...options })
  const run = (...steps: [x: number, y: number, ms: number][]) => {
    recogniser.down(at(0))
    for (const [x, y, ms] of steps) {
      time = ms
      recogniser.move(at(x, y))
    }
  }
  return { recogniser, run, onMove, onEnd, wait: (ms: number) => (time += ms) }
}

test.each<[string, Partial<SwipeOptions>, number, number, boolean]>([
  ['a long slow drag commits', {}, 70, 1000, true],
  ['a short slow drag springs back', {}, 20, 1000, false],
  ['a short flick commits', {}, 20, 10, true],
  ['a flick that stays at the slop does not', {}, 8, 1, false],
  ['a drag to the left commits too without a direction', {}, -70, 1000, true],
])('%s', (_, options, x, ms, committed) => {
  const { recogniser, run, onEnd, wait } = swipe(options)
  run([x > 0 ? 8 : -8, 0, 1])
  wait(ms)
  recogniser.up(at(x))
  expect(onEnd).toHaveBeenCalledExactlyOnceWith(committed, x, x > 0 ? 1 : -1)
})

test.each([
  ['a flick commits though the finger lifts where it last was', 5, true],
  ['a finger that rests before it lifts springs back', 300, false],
])('%s', (_, restingMs, committed) => {
  const { recogniser, run, onEnd, wait } = swipe({})
  run([10, 0, 16], [35, 0, 32])
  wait(restingMs)
  recogniser.up(at(35))
  expect(onEnd).toHaveBeenCalledExactlyOnceWith(committed, 35, 1)
})

test('a busy page that gets the events of a flick late still knows how fast it was', () => {
  const { recogniser, onEnd, wait } = swipe({})
  const heardLate = (x: number, timeStamp: number) => {
    wait(300)
    return { ...at(x), timeStamp }
  }
  recogniser.down(heardLate(0, 1000))
  recogniser.move(heardLate(12, 1016))
  recogniser.move(heardLate(40, 1032))
  recogniser.up(heardLate(40, 1048))
  expect(onEnd).toHaveBeenCalledExactlyOnceWith(true, 40, 1)
})

test('a drag across the axis or against the direction is left to the page', () => {
  const { recogniser, run, onMove, onEnd } = swipe({ direction: 1 })
  run([5, 9, 1], [80, 9, 2])
  run([-9, 0, 1], [80, 0, 2])
  recogniser.up()
  expect(onMove).not.toHaveBeenCalled()
  expect(onEnd).not.toHaveBeenCalled()
})

test('a drag back past the origin stays at 0', () => {
  const { run, onMove } = swipe({ direction: 1 })
  run([30, 0, 1], [-30, 0, 2])
  expect(onMove).toHaveBeenLastCalledWith(0)
})

test('a second finger neither takes over nor ends a running gesture', () => {
  const { recogniser, run, onEnd } = swipe({ direction: 1 })
  run([30, 0, 1])
  recogniser.down(at(200, 0, 2))
  recogniser.up(at(200, 0, 2))
  expect(recogniser.active).toBe(true)
  recogniser.move(at(80))
  recogniser.up(at(80))
  expect(onEnd).toHaveBeenCalledExactlyOnceWith(true, 80, 1)
})

test('a new press of the same pointer first ends the old gesture', () => {
  const { recogniser, run, onEnd } = swipe({})
  run([-30, 0, 1])
  recogniser.down(at(0))
  expect(onEnd).toHaveBeenCalledExactlyOnceWith(false, -30, 1)
})
