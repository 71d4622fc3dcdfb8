import type { ItemBlock, MarketItem } from '@kelva/contract/market'
import type { PaymentMethod } from '../api'

export interface Offer {
  /** Shown instead of a button to buy. */
  blocked: ItemBlock | null
  /** The ways to buy it; the last one stands out. */
  ways: { method: PaymentMethod; label: 'buy' | 'buyWithZel' | 'buyWithTry' }[]
}

/** How an item that the user does not own can be bought. Codes for games may cost lira, ZEL, or either. */
export function offerOf({ kind, priceZel, blocked, tryBlocked }: MarketItem): Offer {
  const isEpin = kind === 'EPIN'
  const main = isEpin ? tryBlocked : blocked
  if (!isEpin || priceZel === null) {
    return { blocked: main, ways: main ? [] : [{ method: isEpin ? 'try' : 'zel', label: 'buy' }] }
  }
  return {
    blocked: main && !blocked ? null : blocked,
    ways: [
      ...(blocked ? [] : [{ method: 'zel', label: 'buyWithZel' } as const]),
      ...(main ? [] : [{ method: 'try', label: 'buyWithTry' } as const]),
    ],
  }
}
