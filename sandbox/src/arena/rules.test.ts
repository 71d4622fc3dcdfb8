// @vitest-environment node

import type { ListingRefusal } from '@kelva/contract/arena'
import { CreateListingRequest } from '@kelva/contract/arenaRequests'
import { DAY_MS, MINUTE_MS, WEEK_MS } from '@kelva/contract/durations'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { Platform } from '../platform'
import type { Account } from '../state'
import { gameNamed } from './sampleGames'
import { pairKey } from './state'
import { trustSummary, voteWeight } from './trust'

/**
 * Tests the arena's rules on the real platform with its sample world, from trust and voting to
 * listings, searches and guests. All tests share one platform, which is reset before each of them,
 * after which the two accounts and the game are looked up afresh. Time passes only where a test
 * moves the platform's clock, so waits of an hour or a week take no real time.
 */
const platform = new Platform()
const { arena } = platform
let deniz: Account
let ece: Account
let gameId: string

beforeEach(() => {
  platform.reset()
  platform.world.arena.hasCompany = false
  deniz = platform.world.accountByName('deniz')!
  ece = platform.world.accountByName('ece')!
  gameId = gameNamed(platform.world, 'son-kale').id
})
afterAll(() => platform.close())

const pass = (ms: number) => platform.setClock(platform.now() + ms)

// Each step is measured against the count at the start, because the sample world gives deniz
// earlier ratings. The 5 minute talk is too short to count, and the 30 minute one is too fresh
// until 61 minutes have passed, which gives 1. Another rating from ece in the same week leaves it
// at 1; after a week a new one makes it 2.
test('a rating counts after an hour, once a week from each, and only from those who have really talked', () => {
  const counted = () => trustSummary(platform.world, deniz.user.id).countedRatings
  const before = counted()
  const playAndRate = (minutes: number) => {
    const players = [deniz, ece].map(({ user }) => ({ userId: user.id, roleId: null }))
    const team = arena.teams.form({ source: 'QUEUE', gameId, mode: 'CASUAL', players })
    // The time together is written straight into the team, so no voice call has to be played
    // through.
    team.together.set(pairKey(deniz.user.id, ece.user.id), minutes * MINUTE_MS)
    arena.teams.finish(deniz.user.id, team.id)
    const rating = { userId: deniz.user.id, rematch: true, tagCodes: ['calm'], reasonCodes: [] }
    arena.ratings.rate(ece.user.id, team.id, { ratings: [rating], createSquad: false })
  }
  playAndRate(5)
  playAndRate(30)
  expect(counted() - before).toBe(0)
  pass(61 * MINUTE_MS)
  expect(counted() - before).toBe(1)
  playAndRate(30)
  pass(61 * MINUTE_MS)
  expect(counted() - before).toBe(1)
  pass(WEEK_MS)
  playAndRate(30)
  pass(61 * MINUTE_MS)
  expect(counted() - before).toBe(2)
})

test('the vote of somebody who has only just come counts less', () => {
  const { newAccountWeight } = platform.world.staff.setting('arena')
  // The usual weight is taken first, while the account still has its old creation date.
  const usual = voteWeight(platform.world, ece.user.id)
  platform.account(ece.user.id).user.createdAt = platform.world.iso(platform.now() - DAY_MS)
  expect(voteWeight(platform.world, ece.user.id)).toBeCloseTo(usual * newAccountWeight)
})

// Each row holds the expected refusal, the changes to the plan and a step that runs once the
// listing is open. For rank, deniz has index 11 in this game and 15 is asked for; for profile, a
// minimum of 1 would be met if the profiles were not cleared.
test.each<[ListingRefusal | null, object, (() => void)?]>([
  [null, {}],
  ['rank', { rankMin: 15 }],
  ['profile', { rankMin: 1 }, () => platform.world.arena.profiles.clear()],
  ['trust', { minTrust: 99 }],
  ['language', { language: 'tr' }, () => Object.assign(deniz.user, { locale: 'en' })],
  ['busy', {}, () => search()],
  ['pool', {}, () => Object.assign([...platform.world.arena.listings.values()].at(-1)!, { pool: 'TEEN' })],
  ['full', {}, () => Object.assign([...platform.world.arena.listings.values()].at(-1)!, { slotsTotal: 1 })],
])('a listing says why somebody cannot join, and holds to it: %s', (reason, wishes, change) => {
  const plan = { gameId, mode: 'CASUAL', region: 'TR', slotsTotal: 2, ...wishes }
  arena.listings.open(ece, CreateListingRequest.parse(plan))
  // This must come after opening, since the pool and full rows change the newest listing, which is
  // the one just opened.
  change?.()
  const listing = arena.listings.list(deniz, { tab: 'all' }).find(({ members }) => members[0]?.id === ece.user.id)!
  expect(listing.mine.refusal).toBe(reason)
  const join = () => arena.listings.join(deniz, listing.id, true)
  // The join is tried despite the refusal, to show that the server gives the same reason and does
  // not rely on the client to hide the button.
  if (reason) expect(join).toThrow(expect.objectContaining({ extras: { details: { reason, field: undefined } } }))
  else expect(join().mine.request).toBe('PENDING')
})

function search(key: string | null = null) {
  const wishes = { micRequired: false, minTrust: null, turkishOnly: false, hasMic: true, partyId: null }
  arena.queue.join(deniz, { gameId, mode: 'CASUAL', region: 'TR', teamSize: 2, ...wishes }, key)
}

// The same key twice leaves one ticket, while another key counts as a second search and is
// refused.
test('a lost answer to the search and its repetition make one search', () => {
  search('a')
  search('a')
  expect(platform.world.arena.tickets.size).toBe(1)
  expect(() => search('b')).toThrow('Zaten takım arıyorsun.')
})

test('two friends of the same age pool may come as guests, and do not count as players', () => {
  const players = [deniz, ece].map(({ user }) => ({ userId: user.id, roleId: null }))
  const team = arena.teams.form({ source: 'QUEUE', gameId, mode: 'CASUAL', players })
  const invite = (name: string) =>
    arena.teams.inviteGuest(deniz, team.id, platform.world.accountByName(name)!.user.id).members.length
  expect(() => invite('ada')).toThrow('aynı yaş havuzunda değil')
  expect(() => invite('burak')).toThrow('arkadaşlarını')
  // Inviting baran again adds nobody, so the team goes from two to 3, stays at 3 and reaches 4
  // with zeynep. That uses up both guest places, and emre is refused.
  expect([invite('baran'), invite('baran'), invite('zeynep')]).toEqual([3, 3, 4])
  expect(() => invite('emre')).toThrow('daha fazla misafir')
  arena.teams.finish(deniz.user.id, team.id)
  // Only ece is left to rate, as deniz himself and the two guests are not in the form.
  expect(arena.ratings.form(team.id, deniz.user.id).members.map(({ user }) => user.username)).toEqual(['ece'])
})
