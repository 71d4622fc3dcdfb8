/*
 * Checks the command filter by itself and then the menu built on it, including how the menu
 * handles an index beyond its end and a query without matches.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { SlashCommandMenu } from './SlashCommandMenu'
import { filterSlashCommands, slashCommandEntries } from './slashCommands'

/**
 * Names are not translated, so the identity function is enough for the filter tests.
 */
const commands = slashCommandEntries((key) => key)

test.each([
  ['e', ['/etkinlik', '/davet', '/anket', '/spoiler', '/me']],
  ['/ZAMANAŞ', ['/zamanaşımı']],
  ['zamanasimi', ['/zamanaşımı']],
  ['/', commands.map(({ name }) => name)],
  ['yok', []],
])('%j finds commands that begin so, then those that hold it', (query, found) => {
  expect(filterSlashCommands(commands, query).map(({ name }) => name)).toEqual(found)
})

test('the menu marks its last command if the index is too high, reports the choice, and closes without commands', () => {
  const onSelect = vi.fn()
  // Four names hold an "n", with `/nick` first because it begins so. Index 7 is therefore lowered
  // to 3, which is `/zamanaşımı`.
  const { container, rerender } = render(<SlashCommandMenu query="n" activeIndex={7} onSelect={onSelect} />)
  expect(screen.getAllByRole('option').map((option) => option.getAttribute('aria-selected'))).toEqual([
    'false',
    'false',
    'false',
    'true',
  ])
  fireEvent.click(screen.getByText('/zamanaşımı'))
  // The usage is not among the fields of a list item, so this shows that the whole command comes
  // back.
  expect(onSelect).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ usage: '@üye süre' }))
  rerender(<SlashCommandMenu query="yok" />)
  expect(container.childElementCount).toBe(0)
})
