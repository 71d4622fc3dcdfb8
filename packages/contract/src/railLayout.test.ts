/*
 * Runs a table of untidy rail layouts through normalisation, then through the rail's entries and
 * back, and expects the same tidy layout both ways.
 */
import { expect, test } from 'vitest'
import { normalizeRailLayout, type RailLayoutFolder, railEntries, railLayoutFromEntries } from './railLayout'

const folder = (id: string, ...communityIds: string[]): RailLayoutFolder => ({
  id,
  name: '',
  color: null,
  communityIds,
})

// Each row holds title, order, folders, known identifiers, expected order and expected folders. In
// the second, the repeated folder '1' is skipped, so 'a' stays loose; folder '2' loses 'b' to
// folder '1' and 'x' for being unplaced, and vanishes empty.
test.each([
  [
    'a folder gathers where its first community stands',
    ['a', 'b', 'c'],
    [folder('1', 'c', 'a')],
    undefined,
    ['c', 'a', 'b'],
    [folder('1', 'c', 'a')],
  ],
  [
    'nothing stands twice, and empty folders vanish',
    ['a', 'b', 'a'],
    [folder('1', 'b'), folder('1', 'a'), folder('2', 'b', 'x')],
    undefined,
    ['a', 'b'],
    [folder('1', 'b')],
  ],
  [
    'communities that were left go, new ones come last',
    ['gone', 'b', 'a'],
    [folder('1', 'gone', 'a')],
    ['a', 'new', 'b'],
    ['b', 'a', 'new'],
    [folder('1', 'a')],
  ],
  [
    'folders follow the order',
    ['a', 'b'],
    [folder('2', 'b'), folder('1', 'a')],
    undefined,
    ['a', 'b'],
    [folder('1', 'a'), folder('2', 'b')],
  ],
])('%s', (_, order, folders, known, expectedOrder, expectedFolders) => {
  const layout = { order, folders }
  const normalized = { order: expectedOrder, folders: expectedFolders }
  expect(normalizeRailLayout(layout, known)).toEqual(normalized)
  // `railEntries` normalises by itself, so it takes the raw layout here.
  expect(railLayoutFromEntries(railEntries(layout, known))).toEqual(normalized)
})
