import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { whenNobodyTypes } from './whenNobodyTypes'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a dialog that nobody asked for waits until no text is unfinished, nobody types and no dialog is open', () => {
  document.body.innerHTML = '<textarea></textarea><div role="dialog"></div>'
  const field = document.querySelector('textarea')!
  const dialog = document.querySelector('div')!
  const open = vi.fn()
  const press = () => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }))

  field.focus()
  field.value = 'yarım'
  press()
  whenNobodyTypes(open)
  vi.advanceTimersByTime(60_000)
  expect(open).not.toHaveBeenCalled()

  field.value = ''
  dialog.dataset.state = 'open'
  vi.advanceTimersByTime(60_000)
  expect(open).not.toHaveBeenCalled()

  dialog.remove()
  press()
  vi.advanceTimersByTime(1000)
  press()
  vi.advanceTimersByTime(1500)
  expect(open).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(open).toHaveBeenCalledOnce()
})
