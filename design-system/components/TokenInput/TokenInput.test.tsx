/*
 * Tests the token field through a small form that owns the list, as a real caller would, and
 * `splitTokens` once directly. Most tests type or paste as a user does, then compare the drawn
 * tokens, the text left in the field and the status or error message. The expected messages are
 * Turkish because no locale is set here.
 */
import { createEvent, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { TokenInput, type TokenInputProps } from './TokenInput'
import { splitTokens } from './tokens'

function Form({ initial, ...props }: Partial<TokenInputProps> & { initial: string[] }) {
  const [values, setValues] = useState(initial)
  const change = (next: string[]) => {
    // The spy hears of a change before the state takes it, so it counts what the field sends, not
    // what is rendered.
    props.onValuesChange?.(next)
    setValues(next)
  }
  return <TokenInput label="Kelimeler" {...props} values={values} onValuesChange={change} />
}

function setup(initial: string[] = [], props: Partial<TokenInputProps> = {}) {
  const changes = vi.fn()
  // `onValuesChange` comes after the spread, so the spy wins over one passed in `props`.
  render(<Form initial={initial} {...props} onValuesChange={changes} />)
  const field = screen.getByRole('textbox') as HTMLInputElement
  const tokens = () =>
    screen.queryAllByRole('listitem').map((item) => item.querySelector('.qv-token-text')?.textContent)
  const status = () => screen.getByRole('status').textContent
  const error = () => screen.queryByRole('alert')?.textContent ?? null
  return { user: userEvent.setup(), field, tokens, status, error, changes }
}

test('a separator ends a token, a paste adds every part at once', async () => {
  const { user, field, tokens, status, changes } = setup()
  await user.type(field, 'a,')
  expect([tokens(), field.value, status()]).toEqual([['a'], '', 'a eklendi'])
  // The paste splits into `b`, ` c` and `d`, which are trimmed and sent as one change; with the
  // typed `a` that makes two calls.
  await user.paste('b, c\nd')
  expect([tokens(), status()]).toEqual([['a', 'b', 'c', 'd'], '3 öğe eklendi'])
  expect(changes).toHaveBeenCalledTimes(2)
})

test('what is refused stays in the field with its reason, also when the field is left', async () => {
  const { user, field, tokens, error } = setup(['c'])
  await user.type(field, 'c{Enter}')
  expect([tokens(), field.value, error()]).toEqual([['c'], 'c', 'Bu öğe zaten listede.'])
  await user.tab()
  expect(tokens()).toEqual(['c'])
})

test('refused pieces never merge into one token, and gain no blanks while typing continues', async () => {
  const { user, field, tokens } = setup(['a', 'b'])
  await user.click(field)
  await user.paste('a, b')
  expect(field.value).toBe('a, b')
  // At each key the field splits again: `a` is refused once more and ` bx` is the rest. Its
  // leading blank is cut before the join adds one, so the text stays `a, bx`.
  await user.type(field, 'xy')
  expect(field.value).toBe('a, bxy')
  // Enter tries both pieces: `bxy` is new and becomes a token, while `a` is refused again and
  // stays.
  await user.type(field, '{Enter}')
  expect([tokens(), field.value]).toEqual([['a', 'b', 'bxy'], 'a'])
})

// Each case starts from the list `['a']`. The field keeps what was typed, so `A` stays upper-case
// although it was compared as `a`.
test.each<[string, Partial<TokenInputProps>, string, string]>([
  ['too many', { maxItems: 1 }, 'b', 'En fazla 1 öğe eklenebilir.'],
  ['too long', { maxLength: 2 }, 'bcd', 'Bir öğe en fazla 2 karakter olabilir.'],
  ['equal once normalised', { normalize: (value) => value.toLowerCase() }, 'A', 'Bu öğe zaten listede.'],
  ['against the rule of the caller', { validate: (value) => (value === 'x' ? 'Olmaz.' : null) }, 'x', 'Olmaz.'],
])('an item is refused when it is %s', async (_, props, typed, reason) => {
  const { user, field, tokens, error } = setup(['a'], props)
  await user.type(field, `${typed}{Enter}`)
  expect([tokens(), field.value, error()]).toEqual([['a'], typed, reason])
})

test('Backspace takes back the last token only from an empty field', async () => {
  const { user, field, tokens, status } = setup(['a', 'b'])
  // This Backspace deletes the `x`; only the next one finds the field empty.
  await user.type(field, 'x{Backspace}')
  expect(tokens()).toEqual(['a', 'b'])
  await user.type(field, '{Backspace}')
  expect([tokens(), status()]).toEqual([['a'], 'b kaldırıldı'])
})

test('Enter that ends a text composition adds nothing', async () => {
  const { user, field, tokens } = setup()
  await user.type(field, 'か')
  const enter = createEvent.keyDown(field, { key: 'Enter' })
  // An own property on the event covers the read-only getter of its prototype.
  Object.defineProperty(enter, 'isComposing', { value: true })
  fireEvent(field, enter)
  expect(tokens()).toEqual([])
})

test('typing does not check the whole list again', async () => {
  const validate = vi.fn(() => null)
  const { user, field } = setup(['a', 'b', 'c'], { validate })
  // The first render checks each token once; those calls must not count against the typing.
  validate.mockClear()
  await user.type(field, 'xyz')
  expect(validate).not.toHaveBeenCalled()
})

test('a separator of several characters separates at each of them', () => {
  expect(splitTokens('a;b;;c', [';;'])).toEqual(['a', 'b', '', 'c'])
})
