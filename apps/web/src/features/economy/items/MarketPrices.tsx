/*
 * Renders the prices of an item from its nullable price fields. The kind decides the layout: an
 * EPIN item can show lira first and ZEL second, while other kinds show ZEL alone, even if a lira
 * price is set. An old price appears only beside the current price in its currency.
 */
import type { MarketItem } from '@kelva/contract/market'
import { useMarketText } from '../useMarketText'
import { ZelGem } from '../wallet/ZelGem'
import './facts.css'

export function ZelAmount({ value }: { value: number }) {
  const { t, n } = useMarketText()
  return (
    <span className="eco-zel">
      <ZelGem size={14} /> {t('zel', { value: n(value) })}
    </span>
  )
}

/** What an item costs, in each currency that it is sold for, with the price before a sale. */
export function MarketPrices({ item }: { item: MarketItem }) {
  const { t, n, tl } = useMarketText()
  const { kind, priceZel, oldPriceZel, priceTryKurus, oldPriceTryKurus } = item
  // Without a ZEL price, other kinds show a dash. An EPIN item does not, since lira may be its
  // only price.
  const isEpin = kind === 'EPIN'
  return (
    <div className="eco-prices">
      {isEpin && priceTryKurus !== null && (
        <span className="eco-price">
          {tl(priceTryKurus)}
          {oldPriceTryKurus !== null && <OldPrice>{tl(oldPriceTryKurus)}</OldPrice>}
        </span>
      )}
      {priceZel !== null && (
        <span className={isEpin ? 'eco-price is-second' : 'eco-price'}>
          <ZelAmount value={priceZel} />
          {oldPriceZel !== null && <OldPrice>{t('zel', { value: n(oldPriceZel) })}</OldPrice>}
        </span>
      )}
      {priceZel === null && !isEpin && <span className="eco-price">—</span>}
    </div>
  )
}

/**
 * The words before the struck price say that it is the old one, so the meaning does not hang on
 * the line through it.
 */
function OldPrice({ children }: { children: string }) {
  const { t } = useMarketText()
  return (
    <>
      <span className="qv-sr">{t('price.old')}</span>
      <s>{children}</s>
    </>
  )
}
