/*
 * Checks the order of need and the percentage on five small tallies.
 */
import { expect, test } from 'vitest'
import { byNeed, helpfulPercent } from './helpVotes'

test('articles that help least come first, of equal ones those with more votes; articles without votes come last', () => {
  const votes = { none: [0, 0], half: [1, 1], poor: [1, 3], halfOfMany: [20, 20], all: [5, 0] } as const
  const rows = Object.entries(votes).map(([name, [yes, no]]) => ({ name, yes, no }))
  // 'poor' leads with 3 of 4 votes against; 'all' precedes 'none' by 5 votes to 0.
  expect(rows.toSorted(byNeed).map(({ name }) => name)).toEqual(['poor', 'halfOfMany', 'half', 'all', 'none'])
  expect(rows.map(helpfulPercent)).toEqual([0, 50, 25, 50, 100])
})
