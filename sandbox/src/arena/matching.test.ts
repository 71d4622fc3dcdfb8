// @vitest-environment node

import { SETTING_DEFAULTS } from '@kelva/contract/staff/settings'
import { expect, test } from 'vitest'
import { dealRoles, findTeam, type Player, type Search } from './matching'

/**
 * Checks how findTeam and dealRoles behave with small hand-made people. The builders below fill in
 * players and searches that would fit each other, so a case names only the fields it is about.
 * Pairs of searches go through findTeam in a table, larger parties and role dealing have tests of
 * their own. Results are compared as user ids, not as whole searches.
 */
const SETTINGS = SETTING_DEFAULTS.arena

const player = (userId: string, fields: Partial<Player> = {}): Player => ({
  ...{ userId, rankIndex: 10, roleIds: [], trust: 85, hasMic: true, speaksTurkish: true },
  ...fields,
})

/**
 * The first player's id doubles as ticket id, so none of these searches ranks as a sample that
 * only fills up.
 */
const search = (players: Player[], fields: Partial<Search> = {}): Search => ({
  ...{ ticketId: players[0]!.userId, players, gameId: '1', mode: 'RANKED', region: 'TR', pool: 'ADULT', teamSize: 2 },
  ...{ range: 2, micRequired: false, minTrust: null, turkishOnly: false, waitedMs: 0 },
  ...fields,
})

const together = (team: Search[] | null) => team?.flatMap((one) => one.players.map(({ userId }) => userId)) ?? null
const ada = search([player('ada')])

// The smaller range of the two counts: ranks 10 and 13 are 3 apart, so a range of 4 on one side
// does not help against 2 on the other. The cases for new players need a newPlayerMaxMinTrust of
// at least 60 and below 80.
test.each<[string, Search, Search, boolean]>([
  ['near ranks', ada, search([player('can', { rankIndex: 12 })]), true],
  ['ranks too far for one of them', ada, search([player('can', { rankIndex: 13 })], { range: 4 }), false],
  ['another age', ada, search([player('can')], { pool: 'TEEN' }), false],
  ['another region', ada, search([player('can')], { region: 'EU' }), false],
  [
    'no microphone where one is asked for',
    { ...ada, micRequired: true },
    search([player('can', { hasMic: false })]),
    false,
  ],
  ['a new player where eighty is asked for', { ...ada, minTrust: 80 }, search([player('can', { trust: null })]), false],
  ['a new player where little is asked for', { ...ada, minTrust: 60 }, search([player('can', { trust: null })]), true],
  ['somebody whom few trust', ada, search([player('can', { trust: 40 })]), false],
  ['somebody who does not want them', ada, search([player('can')], { minTrust: 90 }), false],
])('two with %s', (_, one, other, fit) => {
  expect(together(findTeam(SETTINGS, one, [other], () => false))).toEqual(fit ? ['ada', 'can'] : null)
})

test('teams are made to measure: a party fits in whole or not at all, and nobody meets whom they avoid', () => {
  const wanted = { teamSize: 4 }
  const seed = search([player('ada')], wanted)
  const trio = search([player('can'), player('ece'), player('efe')], wanted)
  const duo = search([player('nil'), player('oya')], wanted)
  const solo = search([player('umut')], wanted)
  // Both parties score the same, so the duo is tried first. It leaves one place, too few for the
  // trio, and the search has to step back to find 1 + 3.
  expect(together(findTeam(SETTINGS, seed, [duo, trio], () => false))).toEqual(['ada', 'can', 'ece', 'efe'])
  expect(findTeam(SETTINGS, seed, [duo], () => false)).toBeNull()
  // Keeping ece apart rules out her whole trio, which leaves 1 + 2 + 1.
  expect(together(findTeam(SETTINGS, seed, [trio, duo, solo], (a, b) => [a, b].includes('ece')))).toEqual(
    expect.arrayContaining(['ada', 'nil', 'oya', 'umut']),
  )
})

test('everybody gets a role of their own as far as they play it', () => {
  const team = [player('ada', { roleIds: ['tank', 'healer'] }), player('can', { roleIds: ['tank'] }), player('ece')]
  // can plays one role and chooses before ada, who then finds tank gone. ece plays none and gets
  // what remains.
  expect(Object.fromEntries(dealRoles(team, ['tank', 'healer', 'scout']))).toEqual({
    ada: 'healer',
    can: 'tank',
    ece: 'scout',
  })
})
