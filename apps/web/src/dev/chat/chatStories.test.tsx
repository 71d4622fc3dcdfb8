/*
 * Checks the parts of the chat stories that have behaviour: the suggestions and sending of the
 * composer, the search of the command palette, and the bytes of the generated recording. The
 * expected counts come from the sample data, so adding a person, command or community there can
 * change them.
 */
import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ComposerStatesStory } from './ComposerStatesStory'
import { makeSampleTone } from './sampleTone'
import { useGalleryPalette } from './useGalleryPalette'

test('a composer offers people and commands while one types, and nothing after sending', () => {
  // Has to come before the render, so that the timers the composer starts are the fake ones
  // advanced below.
  vi.useFakeTimers()
  render(<ComposerStatesStory />)
  const field = screen.getByRole<HTMLTextAreaElement>('textbox')
  const type = (value: string) => fireEvent.change(field, { target: { value } })
  const press = (key: string) => fireEvent.keyDown(field, { key })
  const offers = () => {
    const list = screen.queryByRole('listbox')
    return list ? within(list).getAllByRole('option').length : 0
  }

  // The first three must offer nothing: an at sign inside a word, a command already followed by
  // more text, and a slash that is not at the start. The last two open the lists, with all nine
  // commands for the bare slash.
  const counted = ['selam a@b', '/anket x', 'git /', 'selam @', '/'].map((text) => {
    type(text)
    return offers()
  })
  expect(counted).toEqual([0, 0, 0, 6, 9])
  type('selam @')
  press('ArrowUp')
  press('Tab')
  expect(field.value).toBe('selam @Obel ')
  // Upper-case letters without Turkish marks still find the command, and Enter takes the
  // suggestion instead of sending.
  type('/ZAMAN')
  press('Enter')
  expect(field.value).toBe('/zamanaşımı ')

  // The list is closed after the inserted space, so this Enter sends.
  press('Enter')
  expect(screen.getByText('Gönderildi: /zamanaşımı')).toBeTruthy()
  type('bir daha')
  press('Enter')
  // A message straight after another is held back and its text kept; once 10.5 seconds have
  // passed, the same key sends it and empties the field.
  expect(field.value).toBe('bir daha')
  act(() => vi.advanceTimersByTime(10_500))
  press('Enter')
  expect(field.value).toBe('')
  vi.useRealTimers()
})

test.each([
  ['', 0],
  ['@', 18],
  ['> ', 8],
  ['a', 12],
  ['* film', 1],
])('the palette finds for %j', (query, count) => {
  const pick = vi.fn()
  const { result } = renderHook(() => useGalleryPalette(pick))
  act(() => result.current.onQueryChange(query))
  expect(result.current.results).toHaveLength(count)
})

test('the best answer comes first, and a community that only mentions the word after it', () => {
  const pick = vi.fn()
  const { result } = renderHook(() => useGalleryPalette(pick))
  act(() => result.current.onQueryChange('turnuva'))
  expect(result.current.results.map(({ title }) => title)).toEqual(['#turnuva', 'Game Lab'])
  result.current.results[0]!.onSelect()
  expect(pick).toHaveBeenCalledWith('#turnuva')
})

test('the sample recording is a WAV file of the asked length', async () => {
  const files: Blob[] = []
  // Catches the file itself instead of an address. The stub has no other member of `URL`, so it is
  // removed as soon as the tone is made.
  vi.stubGlobal('URL', { createObjectURL: (file: Blob) => files.push(file) })
  makeSampleTone(24)
  vi.unstubAllGlobals()
  const bytes = new Uint8Array(await new Response(files[0]).arrayBuffer())
  const header = new DataView(bytes.buffer)
  const samples = bytes.subarray(44)
  expect(new TextDecoder().decode(bytes.subarray(0, 4))).toBe('RIFF')
  // Little-endian fields at bytes 4, 24 and 40: the size after the first eight bytes (36 +
  // 192,000), the sample rate, and the data length (8000 × 24).
  expect([header.getUint32(4, true), header.getUint32(24, true), header.getUint32(40, true)]).toEqual([
    192_036, 8000, 192_000,
  ])
  expect(samples).toHaveLength(192_000)
  // The tone swings at most 100 × 0.5 = 50 around the middle of 128, hence 78 to 178. Asking for
  // more than 50 distinct values rules out a silent file.
  const values = [...new Set(samples)].sort((a, b) => a - b)
  expect([values[0]! >= 78, values.length > 50, values.at(-1)! <= 178]).toEqual([true, true, true])
})
