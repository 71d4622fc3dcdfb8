/*
 * Shows the grid of games and, below it, the packages without a game as cards that can be bought
 * directly. The games come from the parent, while the packages are read here, so neither part
 * waits for the other.
 */
import type { MarketGame } from '@kelva/contract/market'
import { useMarketCatalog } from '../api'
import { PackageCard } from '../items/PackageCard'
import { useBuying } from '../items/useBuying'
import { useMarketText } from '../useMarketText'
import { MarketGameGrid } from './MarketGameGrid'
import { MarketSection } from './MarketSection'
import './market.css'

interface EpinTabProps {
  games: readonly MarketGame[]
  isLoading: boolean
}

/** The games with codes for sale, and the codes that belong to no game. */
export function EpinTab({ games, isLoading }: EpinTabProps) {
  const { t } = useMarketText()
  const { data: catalog } = useMarketCatalog('epin')
  const { buy, dialog } = useBuying()
  // Empty while the catalog is being read and when that failed, so the section is left out instead
  // of showing an empty grid.
  const others = catalog?.pages[0]?.items.filter((item) => !item.game) ?? []
  return (
    <>
      <MarketGameGrid games={games} isLoading={isLoading} />
      {others.length > 0 && (
        <MarketSection id="market-other-packs" title={t('rows.otherPackages')}>
          <ul className="eco-grid">
            {others.map((item) => (
              <PackageCard key={item.id} item={item} onBuy={buy(item)} />
            ))}
          </ul>
        </MarketSection>
      )}
      {dialog}
    </>
  )
}
