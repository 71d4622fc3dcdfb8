/*
 * Checks the keys and clicks of the suggestion list and the merging of highlighted ranges. The key
 * handler is tried on a bare input, without the list, since it works from a count, an index and
 * callbacks alone.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { mergeRanges, type TextRange } from '../Highlight/Highlight'
import { Autocomplete, handleAutocompleteKeys } from './Autocomplete'

const calls = { setActiveIndex: vi.fn(), onPick: vi.fn(), onClose: vi.fn() }

// Each row holds a key, the active index among three suggestions, and the one call expected with
// its arguments; null means that the key is left to the input.
test.each<[string, KeyboardEventInit, number, [keyof typeof calls, ...unknown[]] | null]>([
  ['Down wraps to the first', { key: 'ArrowDown' }, 2, ['setActiveIndex', 0]],
  ['Up wraps to the last', { key: 'ArrowUp' }, 0, ['setActiveIndex', 2]],
  ['Enter takes the active one', { key: 'Enter' }, 0, ['onPick']],
  ['Shift and Enter belong to the text', { key: 'Enter', shiftKey: true }, 0, null],
  ['Enter of a text composition belongs to it', { key: 'Enter', isComposing: true }, 0, null],
  ['Escape closes', { key: 'Escape' }, 0, ['onClose']],
])('%s', (_, key, activeIndex, call) => {
  // The spies are shared by all rows, so calls from the row before have to be cleared.
  for (const spy of Object.values(calls)) spy.mockClear()
  let handled: boolean | undefined
  render(
    <input
      onKeyDown={(event) => {
        handled = handleAutocompleteKeys(event, { count: 3, activeIndex, ...calls })
      }}
    />,
  )
  // `fireEvent` returns false when the default was prevented, so `passed` tells whether the input
  // still gets the key. A handled key must be prevented and any other must not.
  const passed = fireEvent.keyDown(screen.getByRole('textbox'), key)
  expect([handled, passed]).toEqual([call !== null, call === null])
  for (const [name, spy] of Object.entries(calls)) {
    // The spies that are not named have to stay without calls as well.
    expect(spy.mock.calls).toEqual(call?.[0] === name ? [call.slice(1)] : [])
  }
})

test('a disabled suggestion refuses its click, and none takes the focus from the input', async () => {
  const onSelect = vi.fn()
  render(
    <div>
      <input />
      <Autocomplete
        id="liste"
        activeIndex={0}
        items={[
          { id: '1', title: 'bir', disabled: true },
          { id: '2', title: 'iki' },
        ]}
        onSelect={onSelect}
      />
    </div>,
  )
  screen.getByRole('textbox').focus()
  await userEvent.click(screen.getByText('bir'))
  await userEvent.click(screen.getByText('iki'))
  // The index 1 counts the disabled entry before it.
  expect(onSelect).toHaveBeenCalledExactlyOnceWith({ id: '2', title: 'iki' }, 1)
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
})

// Ranges are start and end, with the end excluded. Overlapping and touching ones join, [8, 20] is
// cut at the length of 10, and the empty [5, 5] disappears.
test.each<[TextRange[], TextRange[]]>([
  [
    [
      [4, 8],
      [2, 5],
    ],
    [[2, 8]],
  ],
  [
    [
      [1, 3],
      [3, 6],
    ],
    [[1, 6]],
  ],
  [[[8, 20]], [[8, 10]]],
  [[[5, 5]], []],
])('the ranges %j of ten characters are marked as %j', (ranges, merged) => {
  expect(mergeRanges(ranges, 10)).toEqual(merged)
})
