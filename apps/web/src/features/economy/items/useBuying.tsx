import type { MarketItem } from '@kelva/contract/market'
import { useState } from 'react'
import { lazyComponent } from '../../../core/frame/lazyCode'
import type { PaymentMethod } from '../api'
import type { Purchase } from './usePurchase'

const BuyDialog = lazyComponent(() => import('./BuyDialog').then((module) => module.BuyDialog), ['market', 'community'])

/** The purchase that was started from a list, and its confirmation dialog, to be rendered beside the list. */
export function useBuying() {
  const [purchase, setPurchase] = useState<Purchase | null>(null)
  return {
    buy: (item: MarketItem) => (method: PaymentMethod) => setPurchase({ item, method }),
    dialog: purchase && <BuyDialog {...purchase} onClose={() => setPurchase(null)} />,
  }
}
