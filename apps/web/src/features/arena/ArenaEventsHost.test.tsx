import type { ArenaQueueState, MatchProposal } from '@kelva/contract/arena'
import type { VoiceState } from '@kelva/contract/records'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { handleDispatch } from '../../core/gateway/gateway'
import { ME, partialEvent, readyOf, userOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { ApiError, api } from '../../core/server/api'
import { applyPlatformConfig } from '../../core/server/platformConfig'
import { queryClient } from '../../core/server/queryClient'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../../shell/testApp'
import { ArenaEventsHost } from './ArenaEventsHost'
import { arenaKeys } from './api'
import { isLeadingTab, setAcceptedHere } from './leadingTab'

const READY_CHECK_MS = 15_000
const idle: ArenaQueueState = { ticket: null, party: null, partyInvites: [], proposal: null, cooldownUntil: null }

const proposal = (): MatchProposal => ({
  id: '70',
  status: 'PENDING',
  expiresAt: new Date(Date.now() + READY_CHECK_MS).toISOString(),
  myResponse: 'PENDING',
  gameName: 'Son Kale',
  mode: 'RANKED',
  foundInSeconds: 9,
  avgTrust: null,
  traits: { mic: true, turkish: true, trust80: false },
  members: [{ user: userOf('2'), me: false, rankName: null, roleName: null, trustScore: null }],
  accepted: 0,
  total: 2,
})

let readQueue: () => Promise<ArenaQueueState>
let activeSessionId: string | null

beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  applyPlatformConfig({ features: { arena: true } })
  readQueue = async () => idle
  activeSessionId = null
  vi.spyOn(api, 'get').mockImplementation((path) => {
    if (path === '/arena/queue') return readQueue() as Promise<never>
    if (path === '/arena/games') return Promise.resolve({ activeSessionId }) as Promise<never>
    throw new Error(`${path} was not expected`)
  })
})
afterEach(() => {
  vi.useRealTimers()
  history.replaceState(null, '', '/')
})

async function openHost() {
  await ensureNamespaces(['arena'])
  return openApp(<ArenaEventsHost />)
}
const event = (name: string, data: unknown) => act(async () => handleDispatch(...partialEvent(name, data)))
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const dialog = () => screen.queryByRole('dialog', { name: 'Takımın hazır' })
const dialogOpens = () => waitFor(() => expect(dialog()).not.toBeNull())

test('a ready check whose end was never reported goes after its time, or with the next gateway session', async () => {
  const found = { ...idle, proposal: proposal() }
  readQueue = async () => found
  await openHost()
  await dialogOpens()
  expect(screen.getByText('Herkes mikrofonlu ve Türkçe konuşuyor.')).toBeDefined()

  readQueue = async () => idle
  await wait(READY_CHECK_MS)
  expect(screen.getByRole('button', { name: 'Kabul et · 0:00' })).toBeDefined()
  await wait(4000)
  expect(dialog()).toBeNull()

  readQueue = async () => found
  await event('READY', readyOf({}))
  await dialogOpens()
  readQueue = async () => idle
  await event('READY', readyOf({}))
  await waitFor(() => expect(dialog()).toBeNull())
})

test('a team that became complete while the connection was gone is found with the next one', async () => {
  readQueue = async () => ({ ...idle, proposal: { ...proposal(), myResponse: 'ACCEPTED' } })
  const { address } = await openHost()
  await dialogOpens()
  readQueue = async () => idle
  activeSessionId = '95'
  await event('READY', readyOf({}))
  await wait(2000)
  await waitFor(() => expect(address()).toBe('/arena/team/95'))
  expect(dialog()).toBeNull()
})

test('an arena that is switched on again is read again', async () => {
  readQueue = async () => ({ ...idle, proposal: proposal() })
  await openHost()
  await dialogOpens()
  await act(async () => applyPlatformConfig({ features: { arena: false } }))
  expect(dialog()).toBeNull()
  readQueue = async () => idle
  await act(async () => applyPlatformConfig({ features: { arena: true } }))
  await waitFor(() => expect(dialog()).toBeNull())
  await wait(1000)
  expect(dialog()).toBeNull()
})

test('without a network the ready check does not hold the user up', async () => {
  const found = { ...idle, proposal: proposal() }
  readQueue = async () => found
  await openHost()
  await dialogOpens()
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
  await user.keyboard('{Escape}')
  expect(dialog()).not.toBeNull()

  readQueue = () => Promise.reject(new ApiError(0, 'NETWORK', ''))
  await wait(READY_CHECK_MS + 20_000)
  await user.keyboard('{Escape}')
  expect(dialog()).toBeNull()
})

test('a yes from another tab counts in this one', async () => {
  const found = proposal()
  readQueue = async () => ({ ...idle, proposal: found })
  await openHost()
  await dialogOpens()
  readQueue = async () => ({ ...idle, proposal: { ...found, myResponse: 'ACCEPTED', accepted: 1 } })
  await event('ARENA_MATCH_UPDATE', { proposalId: found.id, accepted: 1, total: 2 })
  const waiting = await screen.findByRole('button', { name: 'Diğerleri bekleniyor · 1/2' })
  expect(waiting).toHaveProperty('disabled', true)
})

test('after a cancelled match listings can be joined again, and whoever has to wait is not told to search', async () => {
  await openHost()
  const listings = arenaKeys.listings(null, 'all')
  queryClient.setQueryData(listings, { listings: [] })
  const cancelled = (requeued: boolean) => event('ARENA_MATCH_CANCELLED', { proposalId: '70', requeued })
  await cancelled(false)
  expect(queryClient.getQueryState(listings)?.isInvalidated).toBe(true)
  await screen.findByText(/Aramaya yeniden başlayabilirsin/)
  readQueue = async () => ({ ...idle, cooldownUntil: new Date(Date.now() + 60_000).toISOString() })
  await cancelled(false)
  await screen.findByText(/^Ret cezası: kuyruğa (1:00|0:59) sonra girebilirsin/)
})

test('an answer from before the match began does not bring the ready check back', async () => {
  const { address } = await openHost()
  await event('ARENA_QUEUE_UPDATE', { queue: idle })
  let answer = (_: ArenaQueueState) => {}
  readQueue = () =>
    new Promise((resolve) => {
      answer = resolve
    })
  const found = proposal()
  await event('ARENA_MATCH_PROPOSED', { proposal: found })
  await dialogOpens()

  await event('ARENA_MATCH_CONFIRMED', { sessionId: '90' })
  await wait(2000)
  await waitFor(() => expect(address()).toBe('/arena/team/90'))
  await act(async () => answer({ ...idle, proposal: found }))
  await wait(100)
  expect(dialog()).toBeNull()
})

test.each([
  ['a team that the user has joined on another device is left to that device', [], ['9'], '96', '/home'],
  ['a team that is ready while the user hangs up takes them in', ['9'], [], '98', '/arena/team/98'],
])('%s', async (_, roomBefore, roomAfter, sessionId, page) => {
  const { address } = await openHost()
  const sitIn = (rooms: string[]) => {
    const state = { userId: ME.id, joinedAt: '' } as VoiceState
    act(() => useGatewayStore.setState({ voice: Object.fromEntries(rooms.map((id) => [id, { [ME.id]: state }])) }))
  }
  sitIn(roomBefore)
  await event('ARENA_MATCH_CONFIRMED', { sessionId })
  sitIn(roomAfter)
  await wait(3000)
  expect(address()).toBe(page)
})

test('a complete team takes nobody away from a form that they are filling in', async () => {
  await ensureNamespaces(['arena'])
  const { address } = await openApp(
    <>
      <ArenaEventsHost />
      <div role="dialog" data-state="open">
        <input aria-label="Ad" />
      </div>
    </>,
  )
  await event('ARENA_MATCH_CONFIRMED', { sessionId: '97' })
  await wait(10_000)
  expect(address()).toBe('/home')
  await act(async () => screen.getByRole('button', { name: 'Odaya git' }).click())
  await waitFor(() => expect(address()).toBe('/arena/team/97'))
})

test('an accepted request opens the room from the lobby, and elsewhere offers it, once', async () => {
  const accepted = (listingId: string, sessionId: string) =>
    event('ARENA_LISTING_UPDATE', { listingId, request: 'ACCEPTED', sessionId })
  const { address } = await openHost()
  await accepted('5', '91')
  await wait(2000)
  await screen.findByText('İsteğin kabul edildi')
  expect(address()).toBe('/home')

  history.replaceState(null, '', '/arena')
  await accepted('5', '91')
  await wait(2000)
  expect(address()).toBe('/home')
  await accepted('6', '92')
  await wait(2000)
  await waitFor(() => expect(address()).toBe('/arena/team/92'))
})

test('the tab in which the user said yes leads them to the team at once', async () => {
  readQueue = async () => ({ ...idle, proposal: proposal() })
  vi.spyOn(api, 'post').mockResolvedValue(undefined)
  const { address } = await openHost()
  await dialogOpens()
  await act(async () => screen.getByRole('button', { name: /^Kabul et/ }).click())
  await event('ARENA_MATCH_CONFIRMED', { sessionId: '89' })
  await wait(500)
  expect(address()).toBe('/arena/team/89')
})

test('of two tabs in the lobby, the one in sight follows an accepted request', async () => {
  const held = new Set<string>()
  const request = async (name: string, _: unknown, take: (lock: unknown) => void) =>
    take(held.has(name) ? null : held.add(name))
  vi.spyOn(navigator, 'locks', 'get').mockReturnValue({ request } as unknown as LockManager)
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  history.replaceState(null, '', '/arena')
  const { address } = await openHost()
  await event('ARENA_LISTING_UPDATE', { listingId: '7', request: 'ACCEPTED', sessionId: '94' })
  isHidden.mockReturnValue(false)
  const isOtherLeading = isLeadingTab('94')
  await wait(3000)
  expect([await isOtherLeading, address()]).toEqual([true, '/home'])

  // They leave the team, and join it again here.
  const isLeadingAgain = isLeadingTab('94')
  await wait(3000)
  setAcceptedHere(true)
  expect([await isLeadingAgain, await isLeadingTab('94')]).toEqual([false, true])
})

test('a player who was accepted before events are followed is led to the room all the same', async () => {
  handleDispatch(...partialEvent('ARENA_LISTING_UPDATE', { listingId: '8', request: 'ACCEPTED', sessionId: '93' }))
  history.replaceState(null, '', '/arena')
  const { address } = await openHost()
  await wait(2000)
  await waitFor(() => expect(address()).toBe('/arena/team/93'))
})
