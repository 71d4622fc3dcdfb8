import { expect, test, vi } from 'vitest'
import { createTurns } from './turns'

/** Its turn comes as soon as the test waits for anything. */
class NextTurn {
  port1 = { onmessage: () => {}, close: () => {} }
  port2 = { postMessage: () => queueMicrotask(() => this.port1.onmessage()) }
}

test('frequent events are applied together a few times a second, and never after later events', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('MessageChannel', NextTurn)
  const applied: (string | number)[] = []
  const { dispatchInTurn } = createTurns({
    ownerId: () => '1',
    handleDispatch: (...[name]) => void applied.push(name),
    applyTogether: ({ length }) => void applied.push(length),
    tellListeners: () => {},
  })
  const comes = async (...names: string[]) => {
    for (const name of names) dispatchInTurn(name, {})
    await vi.advanceTimersByTimeAsync(0)
    return applied.splice(0)
  }

  // After a quiet time it shows at once.
  expect(await comes('PRESENCE_UPDATE')).toEqual([1])
  expect(await comes('PRESENCE_UPDATE', 'COMMUNITY_MEMBER_ADD')).toEqual([])
  expect(await comes('COMMUNITY_CREATE')).toEqual([])
  vi.advanceTimersByTime(250)
  expect(applied.splice(0)).toEqual([3])
  expect(await comes('PRESENCE_UPDATE', 'PRESENCE_UPDATE', 'MESSAGE_CREATE')).toEqual([2, 'MESSAGE_CREATE'])
  expect(await comes('COMMUNITY_MEMBER_ADD', 'READY')).toEqual([1, 'READY'])
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
