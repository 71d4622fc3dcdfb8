import type { MarketItem } from '@kelva/contract/market'

/** For tests: a name colour for 30 ZEL that everybody may buy. */
export const itemOf = (fields: Partial<MarketItem> = {}): MarketItem => ({
  id: '5',
  sku: 'name_mint',
  kind: 'COSMETIC',
  cosmeticType: 'NAME_COLOR',
  asset: { variant: 'mint', icon: null },
  name: { tr: 'Nane', en: 'Mint' },
  description: { tr: '', en: '' },
  priceZel: 30,
  oldPriceZel: null,
  priceTryKurus: null,
  oldPriceTryKurus: null,
  stockLeft: null,
  availableUntil: null,
  owned: false,
  equipped: false,
  blocked: null,
  tryBlocked: null,
  game: null,
  amountLabel: null,
  image: null,
  ...fields,
})

export const packOf = (fields: Partial<MarketItem> = {}): MarketItem =>
  itemOf({ id: '6', kind: 'EPIN', cosmeticType: null, priceTryKurus: 3499, amountLabel: '80', ...fields })
