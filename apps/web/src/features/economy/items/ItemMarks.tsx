import type { MarketItem } from '@kelva/contract/market'
import { Badge } from '@kelva/ui'
import { useMarketText } from '../useMarketText'
import './facts.css'

const LOW_STOCK = 10

/** Marks for new and reduced items. An item with an old price is on sale. */
export function MarketChips({ item }: { item: MarketItem }) {
  const { t } = useMarketText()
  const { badges = [], oldPriceZel, oldPriceTryKurus } = item
  return (
    <>
      {badges.includes('NEW') && <Badge tone="accent">{t('chips.new')}</Badge>}
      {(badges.includes('DISCOUNT') || oldPriceZel !== null || oldPriceTryKurus !== null) && (
        <Badge tone="warning">{t('chips.discount')}</Badge>
      )}
    </>
  )
}

/** How many are left, if the stock is limited. */
export function StockLine({ item: { stockLeft } }: { item: MarketItem }) {
  const { t, n } = useMarketText()
  if (stockLeft === null) return null
  if (stockLeft <= 0) return <Badge tone="danger">{t('stock.out')}</Badge>
  const isLow = stockLeft <= LOW_STOCK
  return (
    <span className={isLow ? 'eco-stock is-low' : 'eco-stock'}>
      {t(isLow ? 'stockLeft' : 'stock.left', { value: n(stockLeft) })}
    </span>
  )
}
