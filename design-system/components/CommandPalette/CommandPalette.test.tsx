/*
 * Drives the palette as a user would, through a host that keeps the query in state, since the
 * palette shows the query it is handed and only reports what is typed. The items all report to one
 * shared mock, which is not reset between tests, so assertions on it look at the last call alone.
 * Results are a fixed list that nothing filters, so the expected order comes from grouping and not
 * from searching.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { CommandPalette, type CommandPaletteProps } from './CommandPalette'
import { type PaletteItem, parsePaletteQuery } from './sections'

test.each([
  ['#  genel', '#', 'genel'],
  ['genel#', null, 'genel#'],
  ['>', '>', ''],
])('the query "%s" begins with its scope', (query, prefix, text) => {
  expect(parsePaletteQuery(query)).toEqual({ prefix, text })
})

const chosen = vi.fn()
const item = (id: string, group: string): PaletteItem => ({ id, group, title: id, onSelect: () => chosen(id) })
const results = [item('genel', 'channels'), item('ada', 'people'), item('sohbet', 'channels')]

/**
 * The given query only seeds the state, so a rerender with other props keeps what was typed. The
 * remaining props are spread last and can replace the defaults, such as the results.
 */
function Host({ query: initial = '', ...props }: Partial<CommandPaletteProps>) {
  const [query, setQuery] = useState(initial)
  return (
    <CommandPalette
      inline
      open
      onOpenChange={() => {}}
      query={query}
      onQueryChange={setQuery}
      results={results}
      {...props}
    />
  )
}

const options = () => screen.getAllByRole('option').map((option) => option.textContent)
const active = () => screen.getByRole('option', { selected: true }).textContent

// The first group on the page is the row of scope chips, hence the slice. A group without a label
// shows its key, as "channels" does here.
test('entries are regrouped by first appearance, recent ones first while the query is blank', async () => {
  render(<Host recent={[item('son', 'channels')]} groupLabels={{ people: 'Kişiler' }} />)
  expect(
    screen
      .getAllByRole('group')
      .slice(1)
      .map((group) => group.firstChild?.textContent),
  ).toEqual(['Son kullanılanlar', 'channels', 'Kişiler'])
  // One letter makes the query non-blank, so the recent entry goes while all three results stay,
  // with "sohbet" pulled up beside "genel".
  await userEvent.type(screen.getByRole('combobox'), 'a')
  expect(options()).toEqual(['genel', 'sohbet', 'ada'])
})

test('the keys wrap, page and choose, and typing returns to the first entry', async () => {
  const onOpenChange = vi.fn()
  render(<Host onOpenChange={onOpenChange} />)
  const field = screen.getByRole('combobox')
  // With three entries, up from 0 wraps to 2. Down then wraps to 0, and a page of five is cut off
  // at 2 again.
  await userEvent.type(field, '{ArrowUp}')
  expect(active()).toBe('ada')
  await userEvent.type(field, '{ArrowDown}{PageDown}')
  expect(active()).toBe('ada')
  await userEvent.type(field, 'x{Enter}')
  expect(chosen).toHaveBeenLastCalledWith('genel')
  expect(onOpenChange).toHaveBeenCalledExactlyOnceWith(false)
})

test('Enter takes the best match, and a fallback only if there is none', async () => {
  const search = { ...item('ara', 'search'), isFallback: true }
  const { rerender } = render(<Host results={[search, ...results]} query="g" />)
  await userEvent.type(screen.getByRole('combobox'), 'e{Enter}')
  expect(chosen).toHaveBeenLastCalledWith('genel')
  // The typed "ge" survives the rerender, and the fallback is now the sole entry, so it becomes
  // the active one.
  rerender(<Host results={[search]} />)
  await userEvent.type(screen.getByRole('combobox'), 'x{Enter}')
  expect(chosen).toHaveBeenLastCalledWith('ara')
})

test('without entries Enter neither chooses nor closes', async () => {
  const onOpenChange = vi.fn()
  render(<Host results={[]} query="yok" onOpenChange={onOpenChange} />)
  await userEvent.type(screen.getByRole('combobox'), '{Enter}')
  expect(screen.getByRole('status').textContent).toContain('Sonuç bulunamadı')
  expect(onOpenChange).not.toHaveBeenCalled()
})

test('a scope chip replaces the scope, and removes it when pressed again; the typing continues', async () => {
  render(<Host query="@ada" />)
  const field = screen.getByRole<HTMLInputElement>('combobox')
  await userEvent.click(screen.getByRole('button', { name: /Kanallar/ }))
  await userEvent.keyboard('l')
  expect(field.value).toBe('#adal')
  await userEvent.click(screen.getByRole('button', { name: /Kanallar/ }))
  expect(field.value).toBe('adal')
})
