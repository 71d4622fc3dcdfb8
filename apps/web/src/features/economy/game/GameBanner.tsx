import { textIn } from '@kelva/contract/localizedText'
import type { MarketGame } from '@kelva/contract/market'
import { Icon } from '@kelva/ui'
import { GameLogo, MarketArt } from '../items/MarketArt'
import { useMarketText } from '../useMarketText'
import './game.css'

/** The description of the game, over its picture. */
export function GameBanner({ game }: { game: MarketGame }) {
  const { lang } = useMarketText()
  const platformNote = textIn(game.platformNote, lang)
  const description = textIn(game.description, lang)
  return (
    <header className="eco-banner">
      <MarketArt image={game.banner} sizes="(max-width: 1100px) 100vw, 1040px" />
      <div className="eco-banner-text">
        <GameLogo game={game} size={56} radius={14} />
        <div>
          <h1 className="qv-t-h1">{textIn(game.name, lang)}</h1>
          {platformNote && (
            <p className="eco-banner-note">
              <Icon name="globe" size={16} />
              {platformNote}
            </p>
          )}
          {description && <p>{description}</p>}
        </div>
      </div>
    </header>
  )
}
