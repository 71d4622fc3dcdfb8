/*
 * Drives the toast queue through its hook: a component inside the provider hands the API to the
 * tests, which raise toasts, move a fake clock and look at what is drawn. The clock is faked
 * before the provider renders, so that each lifetime runs on it.
 */
import { act, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type ToastApi, ToastProvider, useToast } from './ToastProvider'

let api: ToastApi
function Grab() {
  api = useToast()
  return null
}
const raise = (options: Parameters<ToastApi['toast']>[0]) => act(() => void api.toast(options))
const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms))

beforeEach(() => {
  vi.useFakeTimers()
  render(
    <ToastProvider>
      <Grab />
    </ToastProvider>,
  )
})
afterEach(() => vi.useRealTimers())

test('a notice goes after four seconds, an error and one without lifetime stay', () => {
  raise({ title: 'Notice' })
  raise({ tone: 'error', title: 'Error' })
  raise({ tone: 'success', title: 'Kept', duration: 0 })
  pass(4000)
  expect(screen.queryByText('Notice')).toBeNull()
  screen.getByText('Kept')
  expect(screen.getByRole('alert').textContent).toContain('Error')
})

test('passing successes push out neither an unread error nor the latest one among themselves', () => {
  raise({ tone: 'error', title: 'Error' })
  raise({ title: 'Team is ready', duration: 0 })
  // Two lasting toasts leave one of the three places. With B, the passing ones are cut from index
  // 2 + 2 - 3 = 1, which drops A; C then drops B.
  for (const title of ['A', 'B', 'C']) raise({ title })
  expect(screen.queryByText('B')).toBeNull()
  for (const title of ['Error', 'Team is ready', 'C']) screen.getByText(title)
  raise({ title: 'Kept', duration: 0 })
  // Three lasting toasts leave no place, yet the newest is kept regardless, so D shows as a
  // fourth.
  raise({ title: 'D' })
  for (const title of ['Error', 'Team is ready', 'Kept', 'D']) screen.getByText(title)
  pass(4000)
  expect(screen.queryByText('D')).toBeNull()
})

test('the same id replaces the toast and restarts its lifetime; a fourth toast pushes out the oldest', () => {
  raise({ id: 'a', title: 'First' })
  pass(3000)
  raise({ id: 'a', title: 'Second' })
  // The first timer was due at 4000 ms; now, at 6000 ms, the replacement still has one second
  // left.
  pass(3000)
  expect(screen.queryByText('First')).toBeNull()
  screen.getByText('Second')
  for (const title of ['B', 'C', 'D']) raise({ title, duration: 0 })
  expect(screen.queryByText('Second')).toBeNull()
  // The timer of Second still fires, but finds its key gone from the queue and changes nothing.
  pass(5000)
  expect(screen.getAllByRole('status')).toHaveLength(3)
})

test('an action removes its toast, but not the one it raises under the same id', () => {
  const retry = vi.fn()
  raise({ id: 'save', title: 'Failed', action: { label: 'Retry', onClick: retry } })
  act(() => screen.getByText('Retry').click())
  expect(screen.queryByText('Failed')).toBeNull()

  // The new toast is another entry under the same key, so the clicked entry is no longer in the
  // queue and nothing is dismissed.
  retry.mockImplementation(() => api.toast({ id: 'save', title: 'Failed again' }))
  raise({ id: 'save', title: 'Failed', action: { label: 'Retry', onClick: retry } })
  act(() => screen.getByText('Retry').click())
  screen.getByText('Failed again')
  expect(retry).toHaveBeenCalledTimes(2)
})
