/*
 * Renders form controls into a test DOM and checks them by role, accessible name and description,
 * much as assistive technology finds them. Most cases render once and then rerender with other
 * props, so they also cover the change from one state to the next in the same mounted control. The
 * meter cases call its two plain functions without rendering.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { Checkbox } from '../Checkbox/Checkbox'
import { DropZone } from '../DropZone/DropZone'
import { Input } from '../Input/Input'
import { meterFraction, meterTone } from '../Meter/Meter'
import { TextArea } from '../TextArea/TextArea'

test('an error replaces the help, is announced and marks the field', () => {
  const { rerender } = render(<Input label="Ad" help="En az 2 harf" error="Çok kısa" />)
  const field = screen.getByRole('textbox', { name: 'Ad', description: 'Çok kısa' })
  expect([screen.getByRole('alert').textContent, field.getAttribute('aria-invalid')]).toEqual(['Çok kısa', 'true'])
  rerender(<Input label="Ad" help="En az 2 harf" />)
  expect(screen.getByRole('textbox', { description: 'En az 2 harf' }).hasAttribute('aria-invalid')).toBe(false)
  expect(screen.queryByRole('alert')).toBeNull()
  rerender(<Input label="Ad" />)
  // The rerenders update the same input element, so field from the first render is still the one
  // on the page.
  expect(field.hasAttribute('aria-describedby')).toBe(false)
})

test('the counter needs a maximum, not a help text', () => {
  const { container, rerender } = render(<TextArea counter value="" readOnly />)
  expect(container.textContent).toBe('')
  rerender(<TextArea counter maxLength={190} value="👋" readOnly />)
  // The emoji is one character to a reader but two 16-bit code units, the unit in which maxLength
  // counts too.
  expect(container.querySelector('.qv-field-counter')?.textContent).toBe('2 / 190')
})

test('a box without a handler only shows its state', async () => {
  const onCheckedChange = vi.fn()
  const { rerender } = render(<Checkbox on checked={false} label="Seç" />)
  const box = screen.getByRole('checkbox', { name: 'Seç', checked: false })
  await userEvent.tab()
  // Without a handler the box is left out of the tab order.
  expect(document.activeElement).not.toBe(box)
  rerender(<Checkbox checked={false} label="Seç" onCheckedChange={onCheckedChange} />)
  await userEvent.tab()
  await userEvent.keyboard(' {Enter}')
  // Space and Enter each report true, because the caller never passes the new value back and
  // checked stays false.
  expect(onCheckedChange.mock.calls).toEqual([[true], [true]])
})

test.each([
  [79, 100, 'normal'],
  [80, 100, 'warning'],
  [120, 100, 'danger'],
  [0, 0, 'danger'],
])('%i of %i has the %s tone', (value, max, tone) => {
  expect(meterTone(value, max)).toBe(tone)
  // A maximum of 0 must give a full meter, as 0 / 0 would be NaN; 120 of 100 is capped at 1.
  expect(meterFraction(value, max)).toBe(max ? Math.min(1, value / max) : 1)
})

test('picked files arrive as one list, and the same file can be picked again', async () => {
  const onFiles = vi.fn()
  const { rerender } = render(<DropZone label="Emoji" buttonLabel="Seç" multiple onFiles={onFiles} />)
  const field = screen.getByLabelText<HTMLInputElement>('Emoji')
  const files = [new File(['a'], 'a.png'), new File(['b'], 'b.png')]
  await userEvent.upload(field, files)
  // A file input that still held these files would report no change, so the second call shows that
  // the selection was emptied.
  await userEvent.upload(field, files)
  expect(onFiles.mock.calls).toEqual([[files], [files]])
  rerender(<DropZone label="Emoji" buttonLabel="Seç" disabled onFiles={onFiles} />)
  await userEvent.upload(field, files)
  expect(onFiles).toHaveBeenCalledTimes(2)
})
