import type { ArenaCatalog, ArenaGame, ArenaListing } from '@kelva/contract/arena'
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { ME, readyOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { CreateListingModal } from './CreateListingModal'
import { ListingRequestsModal } from './ListingRequestsModal'
import { ListingsPanel } from './ListingsPanel'

const gameOf = (id: string, fields: Partial<ArenaGame> = {}): ArenaGame => ({
  ...{ id, slug: id, name: `Oyun ${id}`, image: null, searching: 0, openListings: 0 },
  modes: [
    { code: 'RANKED', rankRequired: true },
    { code: 'CASUAL', rankRequired: false },
  ],
  regions: ['TR', 'EU'],
  teamSizes: [5, 2],
  ranks: ['Bronz', 'Altın', 'Elmas'].map((name, index) => ({ id: `${id}${index}`, name, rankIndex: index + 1 })),
  roles: [{ id: '91', name: 'Destek' }],
  ...fields,
})
const game = gameOf('1')
const catalog: ArenaCatalog = {
  games: [game, gameOf('2', { modes: [], regions: ['EU'], teamSizes: [], ranks: [], roles: [] })],
  regions: [{ code: 'EU', label: { tr: 'Avrupa', en: 'Europe' } }],
  profiles: [{ gameId: '1', rankId: null, roleIds: [], region: 'EU' }],
  eligibility: { ok: true, reason: null, verifyAvailable: true },
  limits: { listingMinutes: 60 },
  activeSessionId: null,
}
const listingOf = (mine: Partial<ArenaListing['mine']> = {}, fields: Partial<ArenaListing> = {}): ArenaListing => ({
  ...{ id: '7', gameId: '1', mode: 'RANKED', status: 'OPEN', slotsFilled: 1, slotsTotal: 5, rankMin: null, rankMax: 2 },
  ...{ neededRoleIds: [], micRequired: false, language: 'any', community: null, description: '', avgTrust: null },
  ...{ expiresAt: new Date(Date.now() + 3_600_000).toISOString(), members: [], sessionId: null },
  ...fields,
  mine: { owner: false, request: null, refusal: null, pendingRequests: 0, extensionsLeft: 0, ...mine },
})

let listing: ArenaListing
const join = () => screen.findByRole('button', { name: /^Katıl/ })
const openPanel = () => openApp(<ListingsPanel catalog={catalog} game={game} />, '/arena')

beforeAll(() => ensureNamespaces(['arena']))
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  useGatewayStore.getState().apply('READY', readyOf({}))
  listing = listingOf()
  vi.spyOn(api, 'get').mockImplementation(async () => ({ listings: [listing] }))
})

test('a double click asks once to join, and does not take the request back', async () => {
  const post = vi.spyOn(api, 'post').mockImplementation(async () => {
    listing = listingOf({ request: 'PENDING' })
    return listing
  })
  const withdraw = vi.spyOn(api, 'delete').mockResolvedValue(undefined)
  await openPanel()
  await screen.findByText(/^Bronz – Altın · 1\/5 kişi · Rekabetçi mod · /)
  await userEvent.dblClick(await join())
  await screen.findByText('Katılma isteğin gönderildi.')
  const back = await screen.findByRole('button', { name: 'İsteği geri çek' })
  await waitFor(() => expect(back.hasAttribute('disabled')).toBe(false))
  fireEvent.click(back, { detail: 2 })
  expect([post.mock.calls.length, withdraw.mock.calls.length]).toEqual([1, 0])
  await userEvent.click(back)
  expect(withdraw).toHaveBeenCalledTimes(1)
})

test('a listing that has filled up in the meantime says so', async () => {
  vi.spyOn(api, 'post').mockImplementation(async () => {
    listing = listingOf({ refusal: 'full' }, { status: 'FULL' })
    throw new ApiError(409, 'CONFLICT', 'Bu ilan az önce doldu.')
  })
  await openPanel()
  await userEvent.click(await join())
  await screen.findByText('Bu ilan az önce doldu.')
  await screen.findByText(/ · Doldu · /)
  const refused = await screen.findByRole('button', { name: 'Katıl — İlan doldu' })
  expect(refused.getAttribute('aria-disabled')).toBe('true')
  // Fingers have no pointer that could rest on it.
  await userEvent.pointer({ keys: '[TouchA]', target: refused })
  expect((await screen.findByRole('tooltip')).textContent).toBe('İlan doldu')
})

test('listings that cannot be read are not the same as none', async () => {
  vi.mocked(api.get).mockRejectedValue(new ApiError(400, 'BROKEN', ''))
  await openPanel()
  await screen.findByText('Arena yüklenemedi.')
  vi.mocked(api.get).mockResolvedValue({ listings: [] })
  await userEvent.click(screen.getByRole('button', { name: 'Tekrar dene' }))
  await screen.findByText('Şu an açık ilan yok')
})

test('a double click answers one of those who ask, not also the next one', async () => {
  let requests = ['Ada', 'Can'].map((displayName, index) => ({
    ...{ user: userOf(`${40 + index}`, { displayName }), rankName: null, roleNames: ['Destek'], hasMic: true },
  }))
  vi.mocked(api.get).mockImplementation(async () => ({ requests }))
  const post = vi.spyOn(api, 'post').mockImplementation(async () => {
    requests = requests.slice(1)
  })
  await openApp(<ListingRequestsModal listing={listing} onClose={() => {}} />)
  expect(await screen.findAllByText('Rank girilmemiş · Destek · Mikrofonu var')).toHaveLength(2)

  const accept = () => screen.getAllByRole('button', { name: 'Kabul et' })[0]!
  await userEvent.dblClick(accept())
  await screen.findByText('Ada takıma katıldı.')
  await waitFor(() => expect([screen.queryByText('Ada'), accept().hasAttribute('disabled')]).toEqual([null, false]))
  fireEvent.click(accept(), { detail: 2 })
  expect(post.mock.calls.map(([path]) => path)).toEqual(['/arena/listings/7/requests/40'])
})

test('a new listing has the player’s usual game, and another game resets its choices', async () => {
  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(409, 'CONFLICT', 'Zaten bir ilanın var.'))
  const onClose = vi.fn()
  await openApp(<CreateListingModal catalog={catalog} game={game} onClose={onClose} />)
  const submit = await screen.findByRole('button', { name: 'İlanı aç' })
  const description = screen.getByLabelText('Kısa açıklama')
  await userEvent.type(description, 'bize gel: takim.gg')
  expect([submit.hasAttribute('disabled'), description.getAttribute('aria-invalid')]).toEqual([true, 'true'])
  await userEvent.clear(description)
  await userEvent.type(description, ' Akşam ')
  await userEvent.click(screen.getByRole('button', { name: 'Destek' }))
  await userEvent.selectOptions(screen.getByLabelText('En düşük rank'), 'Altın')
  await userEvent.click(submit)
  await within(screen.getByRole('dialog')).findByText('Zaten bir ilanın var.')
  const sent = { gameId: '1', mode: 'RANKED', region: 'EU', slotsTotal: 5, rankMin: 2, neededRoleIds: ['91'] }
  expect(post.mock.lastCall?.[1]).toMatchObject({ ...sent, description: 'Akşam', hasMic: false })

  await userEvent.selectOptions(screen.getByLabelText('Oyun'), 'Oyun 2')
  post.mockResolvedValue(undefined)
  await act(async () => submit.click())
  await waitFor(() => expect(onClose).toHaveBeenCalled())
  const anew = { gameId: '2', mode: 'NORMAL', region: 'EU', slotsTotal: 5, rankMin: null, neededRoleIds: [] }
  expect(post.mock.lastCall?.[1]).toMatchObject({ ...anew, description: 'Akşam' })
})

test('a listing whose answer got lost is found, not refused as a second one', async () => {
  vi.mocked(api.get).mockResolvedValue({ listings: [] })
  const post = vi.spyOn(api, 'post').mockRejectedValue(new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor.'))
  const onClose = vi.fn()
  await openApp(<CreateListingModal catalog={catalog} game={game} onClose={onClose} />)
  const submit = await screen.findByRole('button', { name: 'İlanı aç' })
  await userEvent.click(submit)
  await screen.findByText('Sunucuya ulaşılamıyor.')
  vi.mocked(api.get).mockResolvedValue({ listings: [listingOf({ owner: true }, { rankMax: null })] })
  await userEvent.click(submit)
  await waitFor(() => expect(onClose).toHaveBeenCalled())
  expect(post).toHaveBeenCalledTimes(1)
})
