import type { ArenaCatalog, ArenaQueueState } from '@kelva/contract/arena'
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { ME, readyOf, userOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { arenaKeys } from '../api'
import { ArenaLobby } from './ArenaLobby'

const idle: ArenaQueueState = { ticket: null, party: null, partyInvites: [], proposal: null, cooldownUntil: null }
const ticket = { gameId: '8', status: 'SEARCHING', since: new Date().toISOString(), range: 3, prompt: null }
const catalog: ArenaCatalog = {
  games: [
    {
      id: '7',
      slug: 'son-kale',
      name: 'Son Kale',
      image: null,
      modes: [{ code: 'NORMAL', rankRequired: false }],
      regions: ['TR'],
      teamSizes: [2, 3, 5],
      ranks: [],
      roles: [],
      searching: 2,
      openListings: 0,
    },
  ],
  regions: [],
  profiles: [],
  eligibility: { ok: true, reason: null, verifyAvailable: false },
  limits: { listingMinutes: 60 },
  activeSessionId: null,
}

let queue: ArenaQueueState
let stored: ArenaCatalog

beforeEach(async () => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  handleDispatch('READY', readyOf({}))
  queue = idle
  stored = catalog
  vi.spyOn(api, 'get').mockImplementation(async (path) => {
    if (path === '/arena/games') return structuredClone(stored) as never
    if (path === '/arena/queue') return queue as never
    throw new ApiError(404, 'NOT_FOUND', '')
  })
  await ensureNamespaces(['arena'])
  await openApp(<ArenaLobby />, '/arena')
})

const find = () => screen.findByRole<HTMLButtonElement>('button', { name: 'Takım bul' })
const show = (state: Partial<ArenaQueueState>) =>
  act(async () => queryClient.setQueryData(arenaKeys.queue, { ...idle, ...state }))

test('a search whose answer was lost shows as what it is, and the next try is a new one', async () => {
  const keys: unknown[] = []
  vi.spyOn(api, 'put').mockResolvedValue(undefined)
  vi.spyOn(api, 'post').mockImplementation(async (_, __, options) => {
    keys.push(options?.headers?.['idempotency-key'])
    throw new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor.')
  })
  const user = userEvent.setup()
  const trio = () => screen.getByRole('radio', { name: 'Trio' })
  await find()
  await user.click(trio())
  await act(() => queryClient.invalidateQueries({ queryKey: arenaKeys.catalog }))
  expect(trio().getAttribute('aria-checked')).toBe('true')

  await user.dblClick(await find())
  await screen.findByText('Sunucuya ulaşılamıyor.')
  expect(keys).toHaveLength(1)

  queue = { ...idle, ticket }
  await user.click(await find())
  await screen.findByRole('button', { name: /^Aranıyor · 0:\d\d · İptal$/ })
  expect(screen.getByText('Eşleşme aralığı ±3')).toBeDefined()
  expect(new Set(keys).size).toBe(2)
})

test('a mode that needs a rank asks for it at its field, before anything is sent', async () => {
  const [game] = catalog.games
  const ranks = [{ id: '1', name: 'Demir', rankIndex: 1 }]
  await find()
  const ranked = { ...game!, modes: [{ code: 'RANKED' as const, rankRequired: true }], ranks }
  await act(async () => queryClient.setQueryData(arenaKeys.catalog, { ...catalog, games: [ranked] }))
  await userEvent.click(await screen.findByRole('radio', { name: 'Rekabetçi' }))
  const post = vi.spyOn(api, 'post').mockResolvedValue(idle)
  vi.spyOn(api, 'put').mockResolvedValue(undefined)
  await userEvent.click(await find())
  const field = screen.getByRole('combobox', { name: 'Rankın', description: 'Bu mod için önce rankını seç.' })
  expect([document.activeElement, post.mock.calls.length]).toEqual([field, 0])
  await userEvent.selectOptions(field, 'Demir')
  await userEvent.click(await find())
  await waitFor(() => expect(post).toHaveBeenCalledOnce())
})

test('what users say of themselves is saved at once and in order, or taken back', async () => {
  const ranks = ['Demir', 'Bronz', 'Altın'].map((name, index) => ({ id: String(index), name, rankIndex: index + 1 }))
  const profile = { rankId: '0', roleIds: [], region: 'TR' }
  stored = { ...catalog, games: [{ ...catalog.games[0]!, ranks }], profiles: [{ gameId: '7', ...profile }] }
  await find()
  await act(() => queryClient.invalidateQueries({ queryKey: arenaKeys.catalog }))
  const refusals: (() => void)[] = []
  const put = vi
    .spyOn(api, 'put')
    .mockImplementation(
      () => new Promise((_, reject) => refusals.push(() => reject(new ApiError(500, 'INTERNAL', '')))),
    )
  const field = await screen.findByRole<HTMLSelectElement>('combobox', { name: 'Rankın' })
  await userEvent.selectOptions(field, 'Bronz')
  await userEvent.selectOptions(field, 'Altın')
  expect(put).toHaveBeenCalledOnce()
  await act(async () => refusals[0]!())
  await waitFor(() => expect(put).toHaveBeenLastCalledWith('/arena/profile/7', { ...profile, rankId: '2' }))
  expect(field.value).toBe('2')
  await act(async () => refusals[1]!())
  await waitFor(() => expect(field.value).toBe('0'))

  // The panel may be opened again before anything is read again.
  put.mockResolvedValue(undefined)
  await userEvent.selectOptions(field, 'Bronz')
  await waitFor(() => {
    const { profiles } = queryClient.getQueryData<ArenaCatalog>(arenaKeys.catalog)!
    expect(profiles).toEqual([{ gameId: '7', ...profile, rankId: '1' }])
  })
})

test('a double click searches, and does not cancel at once', async () => {
  vi.spyOn(api, 'put').mockResolvedValue(undefined)
  vi.spyOn(api, 'post').mockResolvedValue({ ...idle, ticket })
  const leave = vi.spyOn(api, 'delete').mockResolvedValue(idle)
  const user = userEvent.setup()
  await user.click(await find())
  const cancel = await screen.findByRole('button', { name: /^Aranıyor/ })
  fireEvent.click(cancel, { detail: 2 })
  expect(leave).not.toHaveBeenCalled()
  fireEvent.click(cancel, { detail: 1 })
  await find()
})

test('a party searches when its leader says so and a place is free; a penalty ends by itself', async () => {
  const party = (leader: typeof ME, size: number) => ({
    id: '3',
    gameId: '7',
    leader,
    members: Array.from({ length: size - 1 }, (_, i) => ({ user: userOf(String(20 + i)), accepted: true })),
  })
  await find()
  await show({ party: party(userOf('2'), 2) })
  await screen.findByText('Kuyruğa partiyi lider sokar.')
  expect((await find()).disabled).toBe(true)
  await show({ party: party(ME, 5) })
  await screen.findByText('Parti bu takım boyutu için büyük.')
  expect((await find()).disabled).toBe(true)
  await show({ party: party(ME, 4) })
  await waitFor(async () => expect((await find()).disabled).toBe(false))

  await show({ cooldownUntil: new Date(Date.now() + 600).toISOString() })
  await screen.findByText(/^Ret cezası: kuyruğa 0:00 sonra/)
  expect((await find()).disabled).toBe(true)
  await waitFor(async () => expect((await find()).disabled).toBe(false))
})
