import { render, screen, waitFor } from '@testing-library/react'
import { useEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { UI_EN } from './dictionary/en'
import { UI_TR } from './dictionary/tr'
import { formatUiText, initialsOf, UiLocaleProvider, useUiText } from './locale'

test('both languages have the same keys with the same placeholders', () => {
  const placeholders = (texts: Record<string, string>) =>
    Object.entries(texts).map(([key, text]) => [key, ...(text.match(/\{\w+\}/g) ?? []).sort()].join(' '))
  expect(placeholders(UI_EN)).toEqual(placeholders(UI_TR))
})

test.each([
  ['zero is a value', '{count} oy', { count: 0 }, '0 oy'],
  ['an absent value leaves its placeholder', '{a} ve {b}', { a: 'Ada' }, 'Ada ve {b}'],
  ['an inserted value is not read again', '{a} {b}', { a: '{b}', b: 'x' }, '{b} x'],
  ['only word characters make a placeholder', '{a-b} {a.b}', { 'a-b': 1, 'a.b': 2 }, '{a-b} {a.b}'],
  ['names of built-in members are no values', '{constructor}', {}, '{constructor}'],
])('%s', (_, text, values, result) => {
  expect(formatUiText(text, values as Record<string, string | number>)).toBe(result)
})

test.each([
  ['  yeşil vadi evi ', 'YE'],
  ['iz', 'İ'],
  ['ılık', 'I'],
  ['   ', '?'],
  ['👩‍🚀 Ada', '👩‍🚀A'],
])('initials of "%s" are %s', (name, initials) => {
  expect(initialsOf(name)).toBe(initials)
})

const mounted = vi.fn()
function Probe() {
  const text = useUiText()
  useEffect(mounted, [])
  return (
    <p>
      {text('common.close')} {text('no.such.key')} {text('constructor')} {text('nav.count.members', { count: '1' })}
    </p>
  )
}

test('English replaces Turkish when it has arrived, without remounting', async () => {
  const tree = (locale: 'tr' | 'en') => (
    <UiLocaleProvider locale={locale}>
      <Probe />
    </UiLocaleProvider>
  )
  const { rerender } = render(tree('tr'))
  rerender(tree('en'))
  screen.getByText('Kapat no.such.key constructor 1 üye')
  await waitFor(() => screen.getByText('Close no.such.key constructor 1 member'))
  expect(mounted).toHaveBeenCalledOnce()
})
