import { textIn } from '@kelva/contract/localizedText'
import type { MarketGame } from '@kelva/contract/market'
import { Badge } from '@kelva/ui'
import { Link } from 'react-router'
import { recordRow } from '../../../shell/parts/recordRow'
import { MarketArt } from '../items/MarketArt'
import { useMarketText } from '../useMarketText'
import '@kelva/ui/components/Card/Card.css'
import './gameCard.css'

const CHIPS = [
  ['zel', 'accent'],
  ['discount', 'warning'],
  ['new', 'success'],
] as const

/** A game with codes for sale; it links to its packs. */
export const MarketGameCard = recordRow(function MarketGameCard({ game }: { game: MarketGame }) {
  const { t, lang } = useMarketText()
  const tagline = textIn(game.tagline, lang)
  const chips = CHIPS.filter(([chip]) => game.chips[chip])
  return (
    <li>
      <Link to={`/market/games/${encodeURIComponent(game.slug)}`} className="qv-card is-interactive eco-game">
        <span className="eco-game-poster">
          <MarketArt image={game.poster} game={game} sizes="(max-width: 600px) 50vw, 240px" />
        </span>
        <span className="eco-game-text">
          {chips.length > 0 && (
            <span className="eco-game-chips">
              {chips.map(([chip, tone]) => (
                <Badge key={chip} tone={tone}>
                  {t(`chips.${chip}`)}
                </Badge>
              ))}
            </span>
          )}
          <strong className="qv-t-h3">{textIn(game.name, lang)}</strong>
          {tagline && <span className="qv-t-sm qv-c-2">{tagline}</span>}
        </span>
      </Link>
    </li>
  )
}, 'li')
