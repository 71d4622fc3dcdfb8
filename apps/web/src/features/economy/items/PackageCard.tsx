/*
 * Renders one pack as a list row: picture, amount and name on top, prices, stock and action below.
 * What can be bought is decided in ItemAction, which receives the item and onBuy unchanged. The
 * row itself can be focused from code but is not a tab stop, and its id is built from the item's
 * id, so that id has to be unique on the page.
 */
import { textIn } from '@kelva/contract/localizedText'
import type { MarketItem } from '@kelva/contract/market'
import { Icon, type IconName, joinClassNames } from '@kelva/ui'
import { recordRow } from '../../../shell/parts/recordRow'
import { useMarketText } from '../useMarketText'
import { ItemAction, type ItemActionProps } from './ItemAction'
import { MarketChips, StockLine } from './ItemMarks'
import { GameLogo, MarketArt } from './MarketArt'
import { MarketPrices } from './MarketPrices'
import '@kelva/ui/components/Card/Card.css'
import './cards.css'

interface PackageCardProps extends ItemActionProps {
  /** Marks the pack that a link points at. */
  highlighted?: boolean
}

/** A code for a game: its content and its price. */
export const PackageCard = recordRow(function PackageCard({ item, onBuy, highlighted = false }: PackageCardProps) {
  const { lang } = useMarketText()
  // The heading is the amount if there is one, with the name below it. Otherwise the name is the
  // heading and is not repeated.
  const name = textIn(item.name, lang)
  return (
    // Gets the focus when the item is sold out, since the buy button that opened the dialog is gone.
    <li
      id={`package-${item.id}`}
      className={joinClassNames('eco-pack qv-card', highlighted && 'is-marked')}
      tabIndex={-1}
    >
      <div className="eco-pack-head">
        <div className="eco-pack-art">
          <PackageArt item={item} />
        </div>
        <div className="eco-pack-text">
          <h3 className="qv-t-h3">{item.amountLabel ?? name}</h3>
          {item.amountLabel && <span className="qv-t-sm qv-c-2">{name}</span>}
          <div className="eco-pack-marks">
            <MarketChips item={item} />
          </div>
        </div>
      </div>
      <div className="eco-item-foot">
        <div className="eco-item-facts">
          <MarketPrices item={item} />
          <StockLine item={item} />
        </div>
        <ItemAction item={item} onBuy={onBuy} />
      </div>
    </li>
  )
}, 'li')

/**
 * The item's own picture comes first, then the logo of its game, then an icon. MarketArt gets no
 * game here because its own fallback would draw the logo at 56 instead of 48.
 */
function PackageArt({ item: { image, game, asset } }: { item: MarketItem }) {
  if (image) return <MarketArt image={image} sizes="96px" />
  if (game) return <GameLogo game={game} size={48} radius={12} />
  // Reached only without picture and game; a null icon becomes the gamepad.
  return <Icon name={(asset.icon ?? 'gamepad') as IconName} size={28} />
}
