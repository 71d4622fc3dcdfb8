import { textIn } from '@kelva/contract/localizedText'
import { Badge } from '@kelva/ui'
import { recordRow } from '../../../shell/parts/recordRow'
import { useMarketText } from '../useMarketText'
import { CosmeticPreview } from './CosmeticPreview'
import { ItemAction, type ItemActionProps } from './ItemAction'
import { MarketChips, StockLine } from './ItemMarks'
import { MarketPrices } from './MarketPrices'
import '@kelva/ui/components/Card/Card.css'
import './cards.css'

/** An item to wear, with its preview, in the shop. */
export const ItemCard = recordRow(function ItemCard({ item, onBuy }: ItemActionProps) {
  const { t, lang, date } = useMarketText()
  const name = textIn(item.name, lang)
  return (
    // Gets the focus after a purchase, since the buy button that opened the dialog is gone. The notice of the purchase must
    // not cover the button that has taken its place.
    <li id={`item-${item.id}`} className="eco-item qv-card" tabIndex={-1} data-kept-clear>
      <div className="eco-item-stand">
        <CosmeticPreview item={item} label={name} />
        <div className="eco-item-marks">
          {item.owned ? (
            <Badge tone="success">{t(item.equipped ? 'wearing' : 'owned')}</Badge>
          ) : (
            <MarketChips item={item} />
          )}
        </div>
      </div>
      <div className="eco-item-text">
        <h3 className="qv-t-h3">{name}</h3>
        <span className="qv-t-caption qv-c-3">{t(`types.${item.cosmeticType ?? item.kind}`)}</span>
        <p className="qv-t-sm qv-c-2">{textIn(item.description, lang)}</p>
      </div>
      <div className="eco-item-foot">
        <div className="eco-item-facts">
          <MarketPrices item={item} />
          <StockLine item={item} />
          {item.availableUntil && (
            <span className="qv-t-caption qv-c-3">{t('until', { date: date(item.availableUntil) })}</span>
          )}
        </div>
        <ItemAction item={item} onBuy={onBuy} />
      </div>
    </li>
  )
}, 'li')
