/*
 * Walks the microphone hook through deafening and two presses of the microphone, checking both
 * switches after each step.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useMicrophone } from './useMicrophone'

test('a microphone that is pressed while deafened lifts that, and is then off itself', () => {
  const { result } = renderHook(useMicrophone)
  // Reads result.current afresh each time, because every render returns new values and handlers; a
  // saved copy would go stale.
  const state = () => [result.current.micOff, result.current.deafened]
  act(() => result.current.onToggleDeafen())
  expect(state()).toEqual([true, true])
  act(() => result.current.onToggleMic())
  expect(state()).toEqual([true, false])
  act(() => result.current.onToggleMic())
  expect(state()).toEqual([false, false])
})
