/** The requests of the staff for the market. Every key begins with that of the whole section. */

import type { Snowflake } from '@kelva/contract/records'
import type { StaffPage } from '@kelva/contract/staff/governance'
import type {
  EpinStock,
  PriceSyncResult,
  ProviderSummary,
  StaffEpinGame,
  StaffMarketItem,
  StaffMarketOrder,
  StaffQuest,
  StockImportCounts,
  StorefrontSlide,
} from '@kelva/contract/staff/market'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { type SaveRecord, saveRecord, useStaffPages } from '../kit'

export const staffMarketKeys = {
  all: ['staff', 'market'] as const,
  items: ['staff', 'market', 'items'] as const,
  games: ['staff', 'market', 'games'] as const,
  stock: (itemId: Snowflake) => ['staff', 'market', 'stock', itemId] as const,
  slides: ['staff', 'market', 'slides'] as const,
  quests: ['staff', 'market', 'quests'] as const,
  providers: ['staff', 'market', 'providers'] as const,
  reviews: ['staff', 'market', 'reviews'] as const,
  orders: ['staff', 'market', 'orders'] as const,
}

// ── Reads ───────────────────────────────────────────────────────────────────────────────────────────────────────────

const useMarketRead = <Answer>(queryKey: readonly unknown[], address: string) =>
  useQuery({ queryKey, queryFn: ({ signal }) => api.get<Answer>(address, { signal }) })

export const useStaffMarketItems = () =>
  useMarketRead<{ items: StaffMarketItem[] }>(staffMarketKeys.items, '/staff/market/items')

export const useStaffMarketGames = () =>
  useMarketRead<{ games: StaffEpinGame[] }>(staffMarketKeys.games, '/staff/market/games')

export const useCodeStock = (itemId: Snowflake) =>
  useMarketRead<EpinStock>(staffMarketKeys.stock(itemId), path`/staff/market/items/${itemId}/stock`)

export const useStaffSlides = () =>
  useMarketRead<{ slides: StorefrontSlide[] }>(staffMarketKeys.slides, '/staff/market/slides')

export const useStaffQuests = () =>
  useMarketRead<{ quests: StaffQuest[] }>(staffMarketKeys.quests, '/staff/market/quests')

export const useMarketProviders = () =>
  useMarketRead<ProviderSummary>(staffMarketKeys.providers, '/staff/market/providers')

export const useMarketReviews = () =>
  useMarketRead<{ orders: StaffMarketOrder[] }>(staffMarketKeys.reviews, '/staff/market/reviews')

export const useMarketOrders = () =>
  useStaffPages<StaffPage<StaffMarketOrder>>({
    queryKey: staffMarketKeys.orders,
    path: '/staff/market/orders',
    list: 'orders',
  })

// ── Changes ─────────────────────────────────────────────────────────────────────────────────────────────────────────

const saveIn =
  <Thing extends { id: Snowflake }>(list: 'items' | 'games' | 'slides' | 'quests'): SaveRecord<Thing> =>
  (record, bodyOf) =>
    saveRecord({ address: path`/staff/market/${list}`, list }, record, bodyOf)

export const saveItem = saveIn<StaffMarketItem>('items')
export const saveGame = saveIn<StaffEpinGame>('games')
export const saveSlide = saveIn<StorefrontSlide>('slides')
export const saveQuest = saveIn<StaffQuest>('quests')

export const deleteSlide = (id: Snowflake, reason: string) => api.delete(path`/staff/market/slides/${id}`, { reason })

export const verifyQuest = (id: Snowflake, username: string, reason: string) =>
  api.post(path`/staff/market/quests/${id}/verify`, { username, reason })

export const importCodes = (itemId: Snowflake, text: string, reason: string) =>
  api.post<StockImportCounts>(path`/staff/market/items/${itemId}/stock`, { text, reason })

export const voidImport = (itemId: Snowflake, importId: Snowflake, reason: string) =>
  api.post(path`/staff/market/items/${itemId}/stock/imports/${importId}/void`, { reason })

export const syncPrices = (reason: string) => api.post<PriceSyncResult>('/staff/market/providers/sync', { reason })

export const decideOrder = (id: Snowflake, decision: 'approve' | 'reject', reason: string) =>
  api.post(path`/staff/market/orders/${id}/${decision}`, { reason })
