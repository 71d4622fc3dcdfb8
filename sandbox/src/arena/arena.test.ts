// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type {
  ArenaCatalog,
  ArenaListing,
  ArenaQueueState,
  ArenaSession,
  ArenaSquads,
} from '../../../apps/web/src/core/domain/arena'
import { createSandbox, type Sandbox } from '../server'
import { TestClient } from '../testClient'
import { Visitor } from '../visitor'

const SECOND_MS = 1000

let sandbox: Sandbox
let controls: TestClient

beforeAll(async () => {
  sandbox = await createSandbox({ testControls: true })
  controls = new TestClient(sandbox.url)
})
beforeEach(async () => {
  Visitor.leaveAll()
  await controls.reset()
})
afterAll(() => sandbox.close())

const signIn = (login: string) => Visitor.signIn(sandbox.url, login)
/** Lets time pass on the platform. */
const pass = (ms: number) => sandbox.platform.setClock(sandbox.platform.now() + ms)

const catalogOf = async (visitor: Visitor) => (await visitor.call<ArenaCatalog>('GET', '/arena/games')).body
const queueOf = async (visitor: Visitor) => (await visitor.call<ArenaQueueState>('GET', '/arena/queue')).body

async function search(visitor: Visitor, more: Record<string, unknown> = {}, slug = 'son-kale') {
  const game = (await catalogOf(visitor)).games.find((one) => one.slug === slug)!
  const wishes = { gameId: game.id, mode: 'CASUAL', teamSize: 2, region: 'TR', hasMic: true, ...more }
  return visitor.call<ArenaQueueState>('POST', '/arena/queue', wishes)
}

async function answer(visitor: Visitor, accept: boolean) {
  const { proposal } = await queueOf(visitor)
  return visitor.call('POST', `/arena/proposals/${proposal?.id}/respond`, { accept })
}

test('two who look for each other become a team as soon as both have accepted', async () => {
  const [deniz, ece] = await Promise.all([signIn('deniz'), signIn('ece')])
  expect((await search(deniz)).body.ticket?.status).toBe('SEARCHING')
  expect((await search(ece)).body.proposal).toMatchObject({ myResponse: 'PENDING', accepted: 0, total: 2 })
  await answer(deniz, true)
  await deniz.settle()
  expect(deniz.events('ARENA_MATCH_CONFIRMED')).toEqual([])
  await answer(ece, true)
  await Promise.all([deniz.settle(), ece.settle()])

  const [{ sessionId }] = deniz.events('ARENA_MATCH_CONFIRMED')
  expect(ece.events('ARENA_MATCH_CONFIRMED')).toEqual([{ sessionId }])
  const { body: session } = await ece.call<ArenaSession>('GET', `/arena/sessions/${sessionId}`)
  expect(session).toMatchObject({ status: 'FORMING', source: 'QUEUE' })
  expect(deniz.events('CHANNEL_CREATE')).toMatchObject([{ id: session.channelId, type: 'GROUP_DM', arena: 'TEAM' }])
  expect((await deniz.call('POST', `/channels/${session.channelId}/call`, {})).status).toBe(200)
  expect(await queueOf(ece)).toMatchObject({ ticket: null, proposal: null })
  expect((await catalogOf(ece)).activeSessionId).toBe(sessionId)
})

test('alone one gets a full team too: sample people join after some seconds and accept', async () => {
  const deniz = await signIn('deniz')
  await search(deniz, { teamSize: 5 })
  pass(7 * SECOND_MS)
  expect((await queueOf(deniz)).proposal).toMatchObject({ total: 5 })
  await answer(deniz, true)
  pass(10 * SECOND_MS)
  await deniz.settle()
  expect(deniz.events('ARENA_MATCH_CONFIRMED')).toHaveLength(1)
})

test('whoever joins a listing gets into its team, and afterwards all say with whom they would play again', async () => {
  const [deniz, ece] = await Promise.all([signIn('deniz'), signIn('ece')])
  const game = (await catalogOf(deniz)).games.find((one) => one.slug === 'kivilcim')!
  await controls.fillTeams(false)
  const plan = { gameId: game.id, mode: 'CASUAL', region: 'TR', slotsTotal: 2, description: 'Bir el' }
  expect((await deniz.call('POST', '/arena/listings', plan)).status).toBe(204)
  const listingOf = async (visitor: Visitor) =>
    (await visitor.call<{ listings: ArenaListing[] }>('GET', `/arena/listings?game=${game.id}`)).body.listings[0]!
  const { id } = await listingOf(ece)
  await ece.call('POST', `/arena/listings/${id}/join`, { hasMic: true })
  expect((await listingOf(deniz)).mine).toMatchObject({ owner: true, pendingRequests: 1 })
  await deniz.call('POST', `/arena/listings/${id}/requests/${ece.ready.user.id}`, { accept: true })
  const { sessionId, status, mine } = await listingOf(ece)
  expect({ status, request: mine.request }).toEqual({ status: 'FULL', request: 'ACCEPTED' })

  const rate = (visitor: Visitor, mate: Visitor) => {
    const ratings = [{ userId: mate.ready.user.id, rematch: true, tagCodes: ['calm'] }]
    return visitor.call('POST', `/arena/sessions/${sessionId}/ratings`, { ratings, createSquad: true })
  }
  expect((await rate(ece, deniz)).status).toBe(409)
  await deniz.call('POST', `/arena/sessions/${sessionId}/end`)
  expect((await rate(ece, deniz)).status).toBe(204)
  await rate(deniz, ece)
  for (const visitor of [deniz, ece]) {
    const { invites } = (await visitor.call<ArenaSquads>('GET', '/arena/squads')).body
    await visitor.call('POST', `/arena/squad-invites/${invites.at(-1)?.id}/respond`, { accept: true })
  }
  await ece.settle()
  expect(ece.events('NOTIFICATION_CREATE').map(({ extra }) => extra.kind)).toEqual([
    'listing_accepted',
    'rating_pending',
    'squad_invite',
    'squad_formed',
  ])
})
