import { renderHook } from '@testing-library/react'
import { useLayoutEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { useRedrawAt } from './runAt'

test('a moment that passes while the component is being drawn is not missed', () => {
  let now = 999
  vi.spyOn(Date, 'now').mockImplementation(() => now)
  const { result } = renderHook(() => {
    useLayoutEffect(() => {
      now = 1000
    })
    useRedrawAt(1000)
    return Date.now() >= 1000
  })
  expect(result.current).toBe(true)
})
