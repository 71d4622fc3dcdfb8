/*
 * Checks the scores, the ranking, the remembered choices, the gathered places and the hotkey of
 * the palette. The expected scores are exact numbers, so a change to the weights in the scoring
 * shows up here. The tests for places and for recent choices use the real store and localStorage
 * rather than mocks.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { channelOf, communityOf, partialEvent, readyOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { fuzzyScore } from './fuzzyScore'
import { placesSelector } from './places'
import { type PaletteEntry, rankEntries } from './ranking'
import { recentPaletteIds, rememberPaletteItem } from './recentItems'
import { usePaletteHotkey } from './usePaletteHotkey'

// A prefix loses a point for each letter left over: "gen" in "general" gives 900 - 4. Inside a
// text the position counts: 750 - 3 at the start of a word, 600 - 4 elsewhere. The scattered "gnl"
// adds up 30 for the first letter, 10 - 1 for the second and 10 - 3 for the third, which makes 46.
test.each([
  ['', 'anything', 1],
  ['  ', '', 1],
  ['a', '', 0],
  ['gen', 'general', 896],
  ['ral', 'general', 596],
  ['gen', 'my-general', 747],
  ['ğ', 'G', 1000],
  ['gnl', 'general', 46],
  ['genl', 'general', 102],
  ['x', 'general', 0],
  ['ıslak', 'ISLAK', 1000],
])('the query "%s" scores on "%s"', (query, text, score) => {
  expect(fuzzyScore(query, text)).toBe(score)
})

const entry = (id: string, title: string, more: Partial<PaletteEntry> = {}): PaletteEntry => ({
  id,
  group: 'channels',
  title,
  ...more,
})

test('better answers come first, equal ones keep their order, and forty are enough', () => {
  const many = Array.from({ length: 60 }, (_, index) => entry(`m${index}`, 'my-general'))
  const ranked = rankEntries(
    [many, [entry('exact', 'General'), entry('sub', 'Lobby', { subtitle: 'general' })]],
    'general',
  )
  // The exact title scores 1000 and each "my-general" 747. The subtitle match is worth only 0.6 ×
  // 1000 = 600, so it falls out of the full list; alone, it is found.
  expect(ranked).toHaveLength(40)
  expect(ranked.slice(0, 3).map(({ id }) => id)).toEqual(['exact', 'm0', 'm1'])
  expect(rankEntries([[entry('a', 'Lobby', { subtitle: 'general' })]], 'general')).toHaveLength(1)
})

test('a scope shows its own groups alone', () => {
  const groups = ['channels', 'communities', 'messages', 'people', 'settings', 'commands'] as const
  const all = groups.map((group) => entry(group, 'ada', { group }))
  const found = (query: string) => rankEntries([all], query).map(({ group }) => group)
  // All entries score the same within a query, so the results follow the order of the input and
  // not the order in which a scope names its groups.
  expect([found('#'), found('@ada'), found('*a'), found('> ada')]).toEqual([
    ['channels'],
    ['messages', 'people'],
    ['communities'],
    ['settings', 'commands'],
  ])
  expect(found('ada')).toHaveLength(6)
})

test('the last six choices are remembered once each, and unreadable ones are none', () => {
  // After "g" the oldest, "a", has been pushed out; choosing "c" again moves it to the front
  // instead of adding it twice.
  for (const id of ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'c', '>logout']) rememberPaletteItem(id)
  expect(recentPaletteIds()).toEqual(['c', 'g', 'f', 'e', 'd', 'b'])
  localStorage.setItem('kelva.palette.recent', '{"a":1}')
  expect(recentPaletteIds()).toEqual([])
})

test('events that change nothing in sight leave the gathered places as they are', () => {
  const channels = [channelOf('1', '11', { name: 'genel' }), channelOf('1', '12', { name: 'Lobi', type: 'VOICE' })]
  const { apply } = useGatewayStore.getState()
  apply('READY', readyOf({ communities: [communityOf('1', { channels }), communityOf('2')] }))
  const select = placesSelector()
  const before = select(useGatewayStore.getState())
  expect(before.flat().map(({ title }) => title)).toEqual(['#genel', 'Lobi', 'Community 1', 'Community 2'])

  // The last message is no part of an entry, so even the outer array must be the same object.
  apply(...partialEvent('CHANNEL_UPDATE', { ...channels[0], lastMessageId: '99' }))
  expect(select(useGatewayStore.getState())).toBe(before)
  apply(...partialEvent('CHANNEL_UPDATE', { ...channels[0], name: 'sohbet' }))
  const after = select(useGatewayStore.getState())
  expect(after.flat()[0]?.title).toBe('#sohbet')
  // Renaming a channel of one community leaves the list of the other untouched.
  expect(after[1]).toBe(before[1])
})

test('the palette answers Ctrl+K and Cmd+K, unless somebody took the press before', () => {
  const onPress = vi.fn()
  renderHook(() => usePaletteHotkey(onPress))
  const press = (init: KeyboardEventInit) =>
    act(
      () =>
        void document.body.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init })),
    )
  press({ key: 'k', ctrlKey: true })
  press({ key: 'K', metaKey: true })
  expect(onPress).toHaveBeenCalledTimes(2)
  press({ key: 'k', ctrlKey: true, shiftKey: true })
  press({ key: 'k', ctrlKey: true, altKey: true })
  press({ key: 'k' })
  // The event bubbles from the body to the window, so this listener prevents it before the hotkey
  // sees it.
  const takeIt = (event: Event) => event.preventDefault()
  document.body.addEventListener('keydown', takeIt)
  press({ key: 'k', ctrlKey: true })
  document.body.removeEventListener('keydown', takeIt)
  expect(onPress).toHaveBeenCalledTimes(2)
})
