// @vitest-environment node

import type { ArenaCatalog } from '@kelva/contract/arena'
import { DAY_MS } from '@kelva/contract/durations'
import type { ArenaReviewFlagPage, ArenaUserTrust, FlagRater, StaffArenaGame } from '@kelva/contract/staff/arena'
import { beforeEach, expect, test } from 'vitest'
import { controls, sandbox, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

/**
 * Plays staff decisions through the sandbox's own routes and checks what players notice
 * afterwards. Asli makes the staff calls, Deniz is the player they affect, and Ece reads the
 * catalogue as a bystander. Every test starts from a fresh sign-in and a new sudo step. Time
 * passes by setting the platform's clock, and some steps change the world directly instead of
 * going through a route.
 */
const reason = 'Üç takım şikâyet etti'

let asli: Visitor
let deniz: Visitor
let ece: Visitor
let denizId: string

beforeEach(async () => {
  ;[asli, deniz, ece] = (await signInAll('asli', 'deniz', 'ece')) as [Visitor, Visitor, Visitor]
  denizId = sandbox.platform.world.accountByName('deniz')!.user.id
  await controls.fillTeams(false)
  await asli.call('POST', '/staff/sudo', { code: SAMPLE_CODE })
})

const catalogOf = async (visitor: Visitor) => (await visitor.call<ArenaCatalog>('GET', '/arena/games')).body
const flags = async (status: string) =>
  (await asli.call<ArenaReviewFlagPage>('GET', `/staff/arena/review-flags?status=${status}`)).body.flags

test('three teams that complain make a record, whose end can shut the player out for a while', async () => {
  const [flag] = await flags('open')
  expect(flag).toMatchObject({ user: { username: 'tetik' }, sessions: 3, restricted: false })
  const { body } = await asli.call<{ raters: FlagRater[] }>('POST', `/staff/arena/review-flags/${flag!.id}/raters`, {
    reason,
  })
  // Each complaint has to come from a different session, so the set must still hold three ids once
  // repeats are dropped.
  expect(new Set(body.raters.map(({ sessionId }) => sessionId)).size).toBe(3)

  const { world } = sandbox.platform
  // The record is about somebody who is not signed in here. Pointing it at Deniz lets the test
  // feel the restriction through his own calls.
  Object.assign(world.arena.reviewFlags.get(flag!.id)!, { userId: denizId })
  const search = async () => {
    // Ece's catalogue supplies the game id, so the lookup does not depend on whether Deniz is
    // restricted.
    const game = (await catalogOf(ece)).games.find(({ slug }) => slug === 'son-kale')!
    const wishes = { gameId: game.id, mode: 'CASUAL', teamSize: 2, region: 'TR', hasMic: true }
    return deniz.call<{ ticket: object | null }>('POST', '/arena/queue', wishes)
  }
  expect((await search()).body.ticket).not.toBeNull()
  const resolve = () => asli.call('POST', `/staff/arena/review-flags/${flag!.id}/resolve`, { restrict: '7d', reason })
  // The calls run one after the other: the first closes the record, and the second finds it closed
  // already.
  expect([(await resolve()).status, (await resolve()).status]).toEqual([204, 409])
  expect(await flags('open')).toEqual([])
  expect(await flags('resolved')).toMatchObject([{ status: 'RESOLVED', restricted: true }])

  sandbox.platform.setClock(sandbox.platform.now() + 1000)
  expect(world.arena.ticketOf(denizId)).toBeUndefined()
  expect((await catalogOf(deniz)).eligibility).toMatchObject({ ok: false, reason: 'restricted' })
  expect((await search()).status).toBe(403)
  // Only a second of the seven days has passed, so the search below succeeds because of this call
  // and not because time ran out.
  await asli.call('DELETE', `/staff/arena/users/${denizId}/restriction`, { reason })
  expect((await asli.call<ArenaUserTrust>('GET', `/staff/arena/users/${denizId}/trust`)).body.restriction).toBeNull()
  expect((await search()).status).toBe(200)
})

test('a restriction ends by itself', () => {
  const account = sandbox.platform.account(denizId)
  account.arenaRestriction = { until: sandbox.platform.now() + DAY_MS }
  // Kept as a function because `toThrow` has to call it itself, once before and once after the
  // clock moves.
  const list = () => sandbox.platform.arena.listings.list(account, { tab: 'all' })
  expect(list).toThrow('kısıtlandı')
  sandbox.platform.setClock(sandbox.platform.now() + DAY_MS + 1000)
  expect(list).not.toThrow()
})

test('players keep their ranks when a game changes, and do not see what is closed', async () => {
  const read = async () => (await asli.call<{ games: StaffArenaGame[] }>('GET', '/staff/arena/games')).body.games
  const game = (await read()).find(({ slug }) => slug === 'son-kale')!
  const rankOf = async () => (await catalogOf(deniz)).profiles.find(({ gameId }) => gameId === game.id)?.rankId
  const before = await rankOf()
  const save = (change: Partial<StaffArenaGame>) =>
    asli.call('PATCH', `/staff/arena/games/${game.id}`, { ...game, ...change, reason })

  // The next call sends the same ranks without the new slug and passes, so it is the slug that is
  // refused here.
  expect((await save({ ranks: game.ranks.toReversed(), slug: 'kivilcim' })).status).toBe(409)
  expect((await save({ ranks: game.ranks.toReversed() })).status).toBe(204)
  expect(await rankOf()).toBe(before)
  // `toReversed` leaves `game.ranks` as it was, so the old last rank can be compared with the new
  // first one.
  expect((await catalogOf(deniz)).games.find(({ id }) => id === game.id)?.ranks[0]?.id).toBe(game.ranks.at(-1)?.id)

  // `save` sends the whole game as first read, so this also puts the ranks back in their old
  // order.
  await save({ enabled: false })
  expect((await catalogOf(deniz)).games.some(({ id }) => id === game.id)).toBe(false)
  expect((await read()).some(({ id }) => id === game.id)).toBe(true)
})
