import type { ArenaGame } from '@kelva/contract/arena'
import { expect, test } from 'vitest'
import { rankBounds } from './rankBounds'

const game = { ranks: [1, 2, 3].map((rankIndex) => ({ id: `${rankIndex}`, name: '', rankIndex })) } as ArenaGame

test.each([
  ['any rank', null, null, game, null],
  ['from one up to the last', 2, null, game, [2, 3]],
  ['up to one from the first', null, 2, game, [1, 2]],
  ['a game that the catalog does not have', 2, null, undefined, [2, null]],
])('a listing looks for %s', (_, rankMin, rankMax, of, bounds) => {
  expect(rankBounds({ rankMin, rankMax }, of)).toEqual(bounds)
})
