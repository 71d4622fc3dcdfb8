import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type FormEvent, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { StaffNumberField, typedNumber } from '.'

function Field({ min, max }: { min: number; max: number }) {
  const [value, setValue] = useState(200)
  return (
    <>
      <StaffNumberField label="Sayı" value={value} min={min} max={max} onValueChange={setValue} />
      <output>{value}</output>
    </>
  )
}

test.each([
  ['a number is typed over an emptied field', [11, 500], '300', '300', 300],
  ['what is below the least stays until the field is left', [11, 500], '3', '3', 11],
  ['too much is the most, at once', [11, 500], '700', '500', 500],
  ['a fraction is rounded, at once', [0, 30], '7.6', '8', 8],
  ['nothing is the least, at once', [11, 500], '', '11', 11],
  ['a point between thousands is none of a fraction', [1, 100_000], '1.250', '1.250', 1250],
  ['other signs are passed over', [0, 500], '4x5', '45', 45],
])('%s', async (_, [min = 0, max = 0], typed, shown, value) => {
  render(<Field min={min} max={max} />)
  const field = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.clear(field)
  if (typed) await userEvent.keyboard(typed)
  expect(field.value).toBe(shown)
  expect(screen.getByRole('status').textContent).toBe(String(value))
  await userEvent.tab()
  expect(field.value).toBe(String(value))
})

test('no number is saved before it was visible, neither by Enter nor by a click', async () => {
  const save = vi.fn((event: FormEvent) => event.preventDefault())
  render(
    <form onSubmit={save}>
      <Field min={10} max={100} />
      <button type="submit">Kaydet</button>
    </form>,
  )
  const field = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.clear(field)
  await userEvent.keyboard('5{Enter}')
  expect([field.value, save.mock.calls.length]).toEqual(['10', 0])
  await userEvent.keyboard('{Enter}')
  expect(save).toHaveBeenCalledOnce()

  const button = screen.getByRole('button')
  await userEvent.clear(field)
  await userEvent.keyboard('7')
  await userEvent.click(button)
  expect([field.value, save.mock.calls.length, document.activeElement]).toEqual(['10', 1, field])
  await userEvent.click(button)
  expect(save).toHaveBeenCalledTimes(2)
})

test('a touch is held back once, too, and only once', async () => {
  const save = vi.fn()
  render(
    <>
      <Field min={10} max={100} />
      <button type="submit" onClick={save}>
        Kaydet
      </button>
    </>,
  )
  const field = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.clear(field)
  await userEvent.keyboard('5')
  /** A touch has ended before the field loses the focus. */
  const tap = () => {
    fireEvent.pointerDown(screen.getByRole('button'))
    fireEvent.pointerUp(screen.getByRole('button'))
    act(() => field.blur())
    fireEvent.click(screen.getByRole('button'))
  }
  tap()
  expect([field.value, save.mock.calls.length, document.activeElement]).toEqual(['10', 0, field])
  tap()
  expect(save).toHaveBeenCalledOnce()
})

test.each([
  ['-1.250', -1250],
  ['1,250,000', 1_250_000],
  ['1.250,50', 1250.5],
  ['12,9', 12.9],
  ['0.500', 0.5],
])('%s is read as people mean it', (text, number) => {
  expect(typedNumber(text)).toBe(number)
})
