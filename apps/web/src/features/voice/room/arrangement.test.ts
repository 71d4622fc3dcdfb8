import { expect, test } from 'vitest'
import { arrangeTiles } from './arrangement'
import type { RoomLayout } from './roomLayout'
import type { TileEntry } from './tileList'

const tile = (kind: TileEntry['kind'], userId: string): TileEntry => ({ key: `${kind}:${userId}`, kind, userId })
const people = (count: number) => Array.from({ length: count }, (_, index) => tile('user', String(index)))
const stream = tile('stream', 's')

test.each<[string, TileEntry[], { focusKey?: string; layout?: RoomLayout; width?: number; height?: number }, string]>([
  ['people stand in a grid', people(5), {}, 'grid 5/1'],
  ['a lone stream fills the room', [stream], {}, 'grid 1/1'],
  ['a stream has the others around it, twelve a page', [stream, ...people(13)], {}, 'stage 13/2'],
  ['in a low window they stand beside it', [stream, ...people(4)], { height: 200 }, 'side 5/1'],
  ['a focused tile has everybody else beside it', people(20), { focusKey: 'user:7' }, 'side 20/1'],
  ['or below it', people(3), { focusKey: 'user:1', layout: 'filmstrip' }, 'below 3/1'],
  ['always below it where there is no room beside it', people(3), { focusKey: 'user:1', width: 390 }, 'below 3/1'],
  ['but not on a phone held sideways', [stream, ...people(3)], { width: 635, height: 235 }, 'side 4/1'],
  ['a focus that has gone changes nothing', people(3), { focusKey: 'user:9' }, 'grid 3/1'],
])('%s', (_, tiles, { focusKey = null, layout = 'sidebar', width = 1000, height = 700 }, expected) => {
  const {
    kind,
    tiles: visible,
    pages,
  } = arrangeTiles({
    tiles,
    layout,
    focusKey,
    page: 0,
    space: { width, height },
    fitHeight: true,
  })
  expect(`${kind} ${visible.length}/${pages}`).toBe(expected)
  if (kind === 'side' || kind === 'below') expect(visible[0]!.key).toBe(focusKey ?? stream.key)
})
