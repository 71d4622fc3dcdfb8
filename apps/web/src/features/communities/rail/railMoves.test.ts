/*
 * Checks the pure layout functions for drops, single steps and taking a community out of its
 * folder. Layouts are written as short texts, which a helper turns into the real structure, so
 * each case reads as the rail before and after.
 */
import type { RailLayout } from '@kelva/contract/railLayout'
import { expect, test } from 'vitest'
import { applyRailDrop, type RailDropTarget, stepRailLayout, takeOutOfFolder } from './railMoves'

/** Reads "a [1: b c] d" as communities and folders from top to bottom. */
function layout(text: string): RailLayout {
  // "a [1: b c] d" gives one folder with the id 1 and the communities b and c. The brackets must
  // hold at least one name, because splitting an empty text would yield one community with an
  // empty id.
  const folders = [...text.matchAll(/\[(\w+):([^\]]*)\]/g)].map(([, id, members]) => ({
    id: id!,
    name: '',
    color: null,
    communityIds: members!.trim().split(/\s+/),
  }))
  // The order lists the communities inside folders as well: the text above gives a, b, c, d. Only
  // the brackets and folder ids are removed from it.
  return {
    order: text
      .replace(/\[\w+:|\]/g, ' ')
      .trim()
      .split(/\s+/),
    folders,
  }
}

/**
 * A null key means the end, either of the top level or of the given folder.
 */
const before = (key: string | null, folderId: string | null = null): RailDropTarget => ({
  kind: 'insert',
  folderId,
  before: key,
})
const into = (folderId: string): RailDropTarget => ({ kind: 'into', folderId })
const combine = (communityId: string): RailDropTarget => ({ kind: 'combine', communityId })

test.each<[string, string, string, RailDropTarget, string]>([
  ['a community moves up', 'a b c', 'c:c', before('c:a'), 'c a b'],
  ['a folder moves as a block', 'a [1: b c] d', 'f:1', before(null), 'a d [1: b c]'],
  ['a community joins a folder at a place', '[1: a b] c', 'c:c', before('c:b', '1'), '[1: a c b]'],
  ['a community joins a closed folder at its end', '[1: a b] c', 'c:c', into('1'), '[1: a b c]'],
  ['two communities make a folder, the one below first', 'a [1: b c] z', 'c:c', combine('z'), 'a [1: b] [new: z c]'],
  ['the last community takes the place of its folder', 'x [1: a] y', 'c:a', before('f:1'), 'x a y'],
  ['the last community stays in its own folder', '[1: a] [2: b]', 'c:a', into('1'), '[1: a] [2: b]'],
  ['so it does at the end of it', '[1: a] [2: b]', 'c:a', before(null, '1'), '[1: a] [2: b]'],
  ['nothing goes before itself', 'a b', 'c:b', before('c:b'), 'a b'],
  ['nothing combines with itself', 'a b', 'c:b', combine('b'), 'a b'],
  ['nothing combines with what a folder holds', '[1: a b] c', 'c:c', combine('a'), '[1: a b] c'],
  ['folders do not nest', '[1: a] [2: b]', 'f:1', into('2'), '[1: a] [2: b]'],
  ['folders join no community', '[1: a] b', 'f:1', combine('b'), '[1: a] b'],
  ['an unknown entry changes nothing', 'a b', 'c:x', before('c:a'), 'a b'],
])('%s', (_, start, key, target, end) => {
  // The fixed id "new" replaces the random one, so that a folder made by combining can be
  // compared. In that case c first leaves folder 1, which keeps b, and then z at index 2 becomes
  // the folder with z and c.
  expect(applyRailDrop(layout(start), key, target, 'new')).toEqual(layout(end))
})

test.each<[string, string, string, -1 | 1, string | null]>([
  ['steps over a whole folder', 'a [1: b c] d', 'c:d', -1, 'a d [1: b c]'],
  ['stays inside its folder', '[1: a b] c', 'c:b', -1, '[1: b a] c'],
  ['never leaves its folder', '[1: a b] c', 'c:b', 1, null],
  ['stops at the end', 'a [1: b]', 'f:1', 1, null],
])('a step %s', (_, start, key, direction, end) => {
  // A null expectation stays null, which is how a step that is not possible is reported.
  expect(stepRailLayout(layout(start), key, direction)).toEqual(end && layout(end))
})

test.each([
  ['right after its folder', '[1: a b] c', 'a', '[1: b] a c'],
  ['in the place of a folder that it leaves empty', 'x [1: a] c', 'a', 'x a c'],
  ['where it was, outside of folders', 'a b', 'b', 'a b'],
])('a community that is taken out of its folder is placed %s', (_, start, id, end) => {
  // In the second case the folder disappears with its only community: a is inserted before c, the
  // entry that followed the folder, and so ends up between x and c.
  expect(takeOutOfFolder(layout(start), id)).toEqual(layout(end))
})
