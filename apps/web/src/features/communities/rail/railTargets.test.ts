/*
 * Checks how heights and arrow keys are turned into drop targets, and where the line for a target
 * is drawn. The pointer and line cases share one made-up rail with fixed pixel positions, while
 * the keyboard cases work on a layout without any positions.
 */
import { expect, test } from 'vitest'
import type { RailDropTarget } from './railMoves'
import { dropIndicatorPosition, pickRailTarget, type RailRect, railKeyboardTargets } from './railTargets'

/**
 * An entry is 40 px high and its block has the same edges, unless the fields say otherwise, as
 * they do for the open folder.
 */
const rect = (key: string, top: number, fields: Partial<RailRect> = {}): RailRect => ({
  key,
  folderId: null,
  open: false,
  top,
  bottom: top + 40,
  x: 38,
  blockTop: top,
  blockBottom: top + 40,
  ...fields,
})

// Entries of 40 px with gaps of 10: a, a closed folder, an open one with two communities, z.
const RAIL = [
  rect('c:a', 0),
  rect('f:closed', 50),
  rect('f:open', 100, { open: true, blockTop: 94, blockBottom: 246 }),
  rect('c:m', 150, { folderId: 'open' }),
  rect('c:n', 200, { folderId: 'open' }),
  rect('c:z', 250),
]

const before = (key: string | null, folderId: string | null = null): RailDropTarget => ({
  kind: 'insert',
  folderId,
  before: key,
})

// For a community at 0 to 40 the outer quarters are 10 px each, so 9 goes before it, 20 combines
// and 31 goes after it. In the gap from 40 to 50, 44 is nearer to the upper entry and 45 counts
// for the lower one, but both give the same place. A dragged folder compares with the middle of
// the whole open folder: from 100 to 240, the end of its last community, that is 170.
test.each<[string, string, number, RailDropTarget]>([
  ['above everything', 'c:z', -30, before('c:a')],
  ['the top quarter of an entry', 'c:z', 9, before('c:a')],
  ['the middle of a community', 'c:z', 20, { kind: 'combine', communityId: 'a' }],
  ['the bottom quarter of an entry', 'c:z', 31, before('f:closed')],
  ['nearer to the entry above in a gap', 'c:z', 44, before('f:closed')],
  ['the middle of a gap', 'c:z', 45, before('f:closed')],
  ['the middle of a closed folder', 'c:z', 70, { kind: 'into', folderId: 'closed' }],
  ['the upper half of an open folder', 'c:z', 119, before('f:open')],
  ['the lower half of an open folder', 'c:z', 121, before('c:m', 'open')],
  ['the upper half of a community in a folder', 'c:z', 210, before('c:n', 'open')],
  ['the lower half of the last one', 'c:z', 230, before(null, 'open')],
  ['its own middle', 'c:z', 270, before('c:z')],
  ['below everything', 'c:a', 900, before(null)],
  ['a folder over a community goes beside it', 'f:closed', 15, before('c:a')],
  ['a folder goes past an open one only from its middle on', 'f:closed', 169, before('f:open')],
  ['and then stands after all of it', 'f:closed', 171, before('c:z')],
])('the pointer at %s', (_, key, y, target) => {
  expect(pickRailTarget(RAIL, y, key)).toEqual(target)
})

test('the arrow keys go through every place once, starting at the present one', () => {
  const layout = { order: ['x', 'a', 'b'], folders: [{ id: '1', name: '', color: null, communityIds: ['b'] }] }
  // Before a is missing from the list, since x already stands there and the drop would change
  // nothing. Of such places only the first is kept, and it is the start.
  expect(railKeyboardTargets(layout, new Set(), 'c:x')).toEqual({
    start: 0,
    targets: [
      before('c:x'),
      { kind: 'combine', communityId: 'a' },
      before('f:1'),
      { kind: 'into', folderId: '1' },
      before(null),
    ],
  })
  const inOpenFolder = railKeyboardTargets(layout, new Set(['1']), 'c:a')
  // The first two places concern x. Before the folder is left out, because a already stands right
  // above it; the open folder then offers each place inside instead of a single one.
  expect(inOpenFolder.targets.slice(2)).toEqual([before('c:a'), before('c:b', '1'), before(null, '1'), before(null)])
  // A folder can only be placed at the top level, so it gets no places for joining or inside
  // another folder. The end is left out, as the folder is already last.
  expect(railKeyboardTargets(layout, new Set(['1']), 'f:1').targets).toEqual([
    before('c:x'),
    before('c:a'),
    before('f:1'),
  ])
})

test.each<[string, RailDropTarget, { x: number; y: number } | null]>([
  ['above the whole block of a folder', before('f:open'), { x: 38, y: 89 }],
  ['between the communities of a folder', before('c:n', 'open'), { x: 38, y: 195 }],
  ['below the last one of a folder', before(null, 'open'), { x: 38, y: 245 }],
  ['below the rail', before(null), { x: 38, y: 295 }],
  ['nowhere for what joins', { kind: 'into', folderId: 'closed' }, null],
  ['nowhere for an entry that is gone', before('c:gone'), null],
])('the drop line is shown %s', (_, target, place) => {
  // The line lies 5 px outside the edge, in the middle of the gap. At the top level the edge of
  // the block counts, so the open folder gives 94 - 5 = 89; inside a folder it is the entry's own
  // edge, as in 200 - 5 = 195.
  expect(dropIndicatorPosition(RAIL, target)).toEqual(place)
})
