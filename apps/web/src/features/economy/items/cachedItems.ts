import type { MarketItem } from '@kelva/contract/market'
import type { InfiniteData, QueryClient } from '@tanstack/react-query'
import { updateCachedData } from '../../../core/server/cachedData'

type Catalog = InfiniteData<{ items: MarketItem[] }>

function updateItems(cache: QueryClient, change: (item: MarketItem) => MarketItem): void {
  updateCachedData<Catalog>(cache, { queryKey: ['market', 'catalog'] }, (catalog) => ({
    ...catalog,
    pages: catalog.pages.map((page) => ({ ...page, items: page.items.map(change) })),
  }))
}

/** Shows the item as bought before the catalog has been read again. */
export const showOwned = (cache: QueryClient, { id }: MarketItem): void =>
  updateItems(cache, (item) => (item.id === id ? { ...item, owned: true } : item))

/** Only one item of each kind is worn at a time. */
export const showWorn = (cache: QueryClient, { id, cosmeticType }: MarketItem, equipped: boolean): void =>
  updateItems(cache, (item) => {
    if (item.id === id) return { ...item, equipped }
    return equipped && item.equipped && item.cosmeticType === cosmeticType ? { ...item, equipped: false } : item
  })
