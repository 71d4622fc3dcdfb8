/*
 * Tests the search and the grid arithmetic as plain functions, then the whole picker through its
 * search field and options. The categories include a toned emoji, a community picture and a locked
 * one, so that each kind of item is exercised.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { EmojiPicker, type EmojiPickerProps } from './EmojiPicker'
import type { EmojiCategory, EmojiItem } from './emojiItems'
import { searchEmoji } from './emojiSearch'
import { layOutGrid, moveInGrid, offsetToShow, rowsInView } from './gridLayout'

const emoji = (id: string, native: string, keywords: string[] = []): EmojiItem => ({ id, name: id, native, keywords })
const SYMBOLS: EmojiCategory = {
  id: 'symbols',
  label: 'Semboller',
  emojis: [
    emoji('broken_heart', '💔'),
    emoji('heart', '❤️', ['red heart', 'love']),
    emoji('fire', '🔥', ['hot']),
    emoji('technologist', '🧑‍💻'),
    { ...emoji('+1', '👍'), skins: ['👍🏻', '👍🏼', '👍🏽', '👍🏾', '👍🏿'] },
  ],
}
const OURS: EmojiCategory = {
  id: 'community-1',
  label: 'Bizimkiler',
  emojis: [
    { id: 'c:1', name: 'kalp', src: '/kalp.png', keywords: ['Bizimkiler'] },
    { id: 'c:2', name: 'gizli', src: '/gizli.png', keywords: [], locked: true, lockedReason: 'Rolün yok.' },
  ],
}
const CATEGORIES = [OURS, SYMBOLS]

// The order of the results matters: the community emoji named exactly kalp comes first, and heart
// precedes broken_heart although the category lists them the other way round. Colons around a name
// are ignored, and colons alone find nothing.
test.each([
  ['kalp', ['c:1', 'heart', 'broken_heart']],
  [':fire:', ['fire']],
  ['ATEŞ', ['fire']],
  ['red-heart', []],
  ['love', ['heart']],
  ['yazılım', ['technologist']],
  ['::', []],
])('%s finds %j', (query, ids) => {
  expect(searchEmoji(CATEGORIES, query).map(({ id }) => id)).toEqual(ids)
})

test('the grid knows the place of every emoji and renders only what is near', () => {
  const many = Array.from({ length: 903 }, (_, index) => emoji(String(index), 'x'))
  const layout = layOutGrid([{ emojis: many.slice(0, 12) }, { emojis: many }])
  // A label takes 30 and a row of nine takes 40, so 12 emoji need 30 + 2 * 40 = 110. The 903 of
  // the second section fill 101 rows.
  expect(layout.sectionTops).toEqual([0, 110])
  expect(layout.height).toBe(110 + 30 + 101 * 40)
  expect(rowsInView(layout, 2000, 320).length).toBeLessThan(20)
  // From the eighth of a full row onto a row of three, over the next label, and no further than the ends.
  expect(moveInGrid(layout, 7, 'ArrowDown')).toBe(11)
  // Position 11 is in the third column, and the next section starts at 12, so the third column
  // there is 14.
  expect(moveInGrid(layout, 11, 'ArrowDown')).toBe(14)
  expect(moveInGrid(layout, 14, 'ArrowUp')).toBe(11)
  expect(moveInGrid(layout, 914, 'ArrowDown')).toBe(914)
  expect(moveInGrid(layout, 0, 'ArrowLeft')).toBe(0)
  // The row of position 12 begins at 140, but the offset goes to 110 so that its section's label
  // shows too.
  expect(offsetToShow(layout, 12, 500, 320)).toBe(110)
  expect(offsetToShow(layout, 914, 0, 320)).toBe(layout.height - 320)
})

function open(props: Partial<EmojiPickerProps> = {}) {
  const onPick = vi.fn()
  render(<EmojiPicker categories={CATEGORIES} onPick={onPick} {...props} />)
  return { onPick, search: screen.getByRole('combobox') }
}

test('keys pick from the search field, in the chosen tone; Shift keeps the picker open', async () => {
  // No category has c:9, so +1 is the first emoji in the grid and the one that Enter takes. Tone 3
  // selects the third entry of its skins.
  const { onPick, search } = open({ skinTone: 3, recents: ['c:9', '+1'] })
  await waitFor(() => expect(document.activeElement).toBe(search))
  await userEvent.keyboard('{Enter}')
  expect(onPick).toHaveBeenLastCalledWith({ id: '+1', name: '+1', native: '👍🏽' }, false)
  await userEvent.type(search, 'fire{Shift>}{Enter}{/Shift}')
  expect(onPick).toHaveBeenLastCalledWith({ id: 'fire', name: 'fire', native: '🔥' }, true)
  await userEvent.type(search, 'xyz')
  expect(screen.getByRole('status').textContent).toContain('Emoji bulunamadı')
})

test('a locked emoji says why, cannot be picked, and can still be a favourite', async () => {
  const onToggleFavorite = vi.fn()
  const { onPick, search } = open({ onToggleFavorite })
  const locked = screen.getByRole('option', { name: ':gizli: — Rolün yok.' })
  await userEvent.click(locked)
  await userEvent.type(search, 'gizli{Enter}')
  expect(onPick).not.toHaveBeenCalled()
  // fireEvent returns false when a handler has prevented the default, which here means that the
  // browser's menu stays closed. The search has left a single option, the locked one.
  expect(fireEvent.contextMenu(screen.getByRole('option'))).toBe(false)
  expect(onToggleFavorite).toHaveBeenCalledExactlyOnceWith('c:2')
})

/**
 * Moves each picked emoji to the front of recents, as a real caller might, to tempt the grid into
 * reordering.
 */
function RememberingPicker({ onPick }: { onPick: (id: string) => void }) {
  const [recents, setRecents] = useState(['fire', 'heart'])
  const use = ({ id }: { id: string }) => {
    onPick(id)
    setRecents([id, ...recents.filter((recent) => recent !== id)])
  }
  return <EmojiPicker categories={CATEGORIES} recents={recents} onPick={use} />
}

test('the grid stays still while several are picked: Shift and Enter give the same emoji again', async () => {
  const onPick = vi.fn()
  render(<RememberingPicker onPick={onPick} />)
  // The second arrow reaches heart at position 1. Had the grid followed the new order of heart,
  // fire, the second Enter would have given fire.
  await userEvent.type(screen.getByRole('combobox'), '{ArrowRight}{ArrowRight}{Shift>}{Enter}{Enter}{/Shift}')
  expect(onPick.mock.calls).toEqual([['heart'], ['heart']])
})
