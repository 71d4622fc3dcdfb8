/*
 * Shows games as a grid of cards, with skeletons while they load and a help text when there are
 * none. It reads nothing itself, so the parent decides what is loading and how many games are
 * passed.
 */
import type { MarketGame } from '@kelva/contract/market'
import { EmptyState } from '@kelva/ui'
import { MarketGameCard } from '../game/MarketGameCard'
import { useMarketText } from '../useMarketText'
import { CardSkeletons } from './CardSkeletons'
import './market.css'

interface MarketGameGridProps {
  games: readonly MarketGame[]
  isLoading: boolean
}

export function MarketGameGrid({ games, isLoading }: MarketGameGridProps) {
  const { t } = useMarketText()
  // Must come first: the list may be empty only because it is still loading.
  if (isLoading) return <CardSkeletons height={280} />
  if (games.length === 0) {
    return <EmptyState kind="no-messages" title={t('games.empty')} description={t('games.emptyHelp')} />
  }
  return (
    <ul className="eco-grid eco-grid--games">
      {games.map((game) => (
        <MarketGameCard key={game.id} game={game} />
      ))}
    </ul>
  )
}
