import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { resetVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { salonView } from '../fixtures'
import type { FilmPlayer } from '../players/filmPlayer'
import { useSalonStore } from '../salonStore'
import { useDuckPreference, useSalonDuck } from './ducking'

let level = 0
const player = { setVolume: (next: number) => (level = next) } as unknown as FilmPlayer
const talk = (...talking: string[]) => act(() => useVoiceSessionStore.setState({ talking }))
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms))

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
  useSalonStore.getState().load(salonView(), '10')
  useSalonStore.getState().setVolume(80)
  useVoiceSessionStore.setState({ status: 'connected', channelId: '9' })
})

afterEach(() => {
  vi.useRealTimers()
  resetVoiceSession()
  useVoiceSelfStore.setState({ deafened: false })
  useSalonStore.getState().reset()
})

test('the film gets quieter quickly while a member talks, and louder again gradually', () => {
  const { result } = renderHook(() => useSalonDuck(player))
  expect(level).toBe(0.8)
  talk('11')
  expect(result.current).toEqual({ talkers: ['11'], ducked: true, level: 0.3, percent: 24 })
  wait(60)
  expect(level).toBeGreaterThan(0.3)
  expect(level).toBeLessThan(0.8)
  wait(90)
  expect(level).toBeCloseTo(0.24)
  talk()
  wait(300)
  expect(level).toBeLessThan(0.6)
  wait(330)
  expect(level).toBe(0.8)
})

test('only other members whom the viewer hears lower the film', () => {
  const { result } = renderHook(() => ({ duck: useSalonDuck(player), preference: useDuckPreference() }))
  const isDucked = () => result.current.duck.ducked
  talk('10', '99')
  expect(isDucked()).toBe(false)
  talk('10', '11')
  expect(isDucked()).toBe(true)
  act(() => useVoiceSelfStore.setState({ deafened: true }))
  expect(isDucked()).toBe(false)
  act(() => useVoiceSelfStore.setState({ deafened: false }))
  act(() => result.current.preference[1](false))
  expect(isDucked()).toBe(false)
  act(() => result.current.preference[1](true))
  act(() => useSalonStore.getState().setMuted(true))
  expect([isDucked(), level]).toEqual([false, 0])
})
