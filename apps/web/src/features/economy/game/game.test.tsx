import type { MarketGameDetail, MarketItem } from '@kelva/contract/market'
import { act, screen, within } from '@testing-library/react'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { ME } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { marketKeys } from '../api'
import { MarketGamePage } from './MarketGamePage'

const packOf = (id: string): MarketItem => ({
  id,
  sku: `pack_${id}`,
  kind: 'EPIN',
  cosmeticType: null,
  asset: { variant: null, icon: null },
  name: { tr: `Paket ${id}` },
  description: { tr: '' },
  priceZel: null,
  oldPriceZel: null,
  priceTryKurus: 1999,
  oldPriceTryKurus: null,
  stockLeft: null,
  availableUntil: null,
  owned: false,
  equipped: false,
  blocked: null,
  tryBlocked: { reason: 'epin-soon' },
  game: null,
  amountLabel: null,
  image: null,
})

const DETAIL: MarketGameDetail = {
  game: {
    id: '1',
    slug: 'ada',
    name: { tr: 'Ada', en: '' },
    tagline: null,
    poster: null,
    banner: null,
    logoUrl: null,
    platformNote: null,
    description: null,
    howTo: null,
    chips: { zel: false, discount: false, new: false },
  },
  items: [packOf('7'), packOf('8')],
  epinOpen: false,
}

const openGame = (search = '') =>
  openApp([{ path: '/market/games/:slug', element: <MarketGamePage /> }], `/market/games/ada${search}`)

beforeAll(() => ensureNamespaces(['market', 'community']))
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
})

test('a link points at one pack, and packs stay listed before sales open', async () => {
  vi.spyOn(api, 'get').mockImplementation(async (path) => (path.startsWith('/market/games') ? DETAIL : { balance: 5 }))
  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView')
  await openGame('?package=8')
  const pack = (await screen.findByRole('heading', { name: 'Paket 8' })).closest('li')!
  // All test files share the prototypes of their pages, and another one may still be closing.
  expect(scroll.mock.contexts.filter((element) => document.contains(element as Element))).toEqual([pack])
  screen.getByText(/TL ile satış yakında açılacak/)
  expect(within(pack).getByRole<HTMLButtonElement>('button', { name: 'Yakında' }).disabled).toBe(true)
})

test('a loaded game stays while it cannot be read again; an unknown one is reported at once', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue(DETAIL)
  await openGame()
  await screen.findByRole('heading', { name: 'Ada' })
  get.mockRejectedValue(new ApiError(500, 'BROKEN', ''))
  await act(() => queryClient.invalidateQueries({ queryKey: marketKeys.game('ada') }))
  screen.getByRole('heading', { name: 'Ada' })
  get.mockRejectedValue(new ApiError(404, 'UNKNOWN_MARKET_GAME', ''))
  await act(() => queryClient.invalidateQueries({ queryKey: marketKeys.game('ada') }))
  await screen.findByText('Bu oyun Market’te yok')
})
