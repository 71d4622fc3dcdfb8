/*
 * Checks how edited names keep their identifiers and how typed sizes and roles are read, including
 * a round trip through text.
 */
import { expect, test } from 'vitest'
import { matchExistingIds, parseRoles, parseTeamSizes, rolesToText } from './gameLists'

const ranks = ['A', 'B', 'C'].map((name, index) => ({ id: String(index + 1), name }))

// In "X A", X stands in A's line but cannot take id 1, because A is still among the names. The
// second A of "A B C A" finds id 1 used.
test.each([
  ['moved', 'A C B', ['1', '3', '2']],
  ['renamed in its place', 'A X C', ['1', '2', '3']],
  ['a new first one, with another moved', 'X A', [undefined, '1']],
  ['there twice', 'A B C A', ['1', '2', '3', undefined]],
])('players keep their rank when one is %s', (_, names, ids) => {
  expect(matchExistingIds(names.split(' '), ranks).map(({ id }) => id)).toEqual(ids)
})

test('sizes and roles are accepted in the forms that people type', () => {
  expect(parseTeamSizes('5, 3 3,2  9 x,1')).toEqual([5, 3, 2])
  const roles = parseRoles('Öncü | 2\n\n Destek \nAvcı|20\nAşçı | 0 | 3')
  expect(roles).toEqual([
    { name: 'Öncü', maxPerTeam: 2 },
    { name: 'Destek', maxPerTeam: null },
    { name: 'Avcı', maxPerTeam: 8 },
    { name: 'Aşçı', maxPerTeam: null },
  ])
  expect(parseRoles(rolesToText(roles))).toEqual(roles)
})
