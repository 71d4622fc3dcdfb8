/*
 * Puts together short rows of games, cosmetics, packages and quests, each with a button that
 * switches to the tab with the full list. The games come from the parent and the rest is read
 * here, so a row can appear while another is still loading. The item cards share one purchase
 * dialog. If there is nothing to show at all, the rows give way to an empty state or a failure.
 */
import type { MarketGame, MarketItem } from '@kelva/contract/market'
import { EmptyState } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useMarketCatalog, useQuests } from '../api'
import { ItemCard } from '../items/ItemCard'
import { PackageCard } from '../items/PackageCard'
import { useBuying } from '../items/useBuying'
import { QuestList } from '../quests/QuestList'
import { useMarketText } from '../useMarketText'
import { CardSkeletons } from './CardSkeletons'
import { MarketGameGrid } from './MarketGameGrid'
import { MarketSection } from './MarketSection'
import type { MarketTab } from './marketTab'
import { ReadFailure } from './ReadFailure'
import './market.css'

const ROW_LENGTH = 8
const SHOWN_QUESTS = 3

interface FeaturedTabProps {
  games: readonly MarketGame[]
  isLoading: boolean
  /**
   * Without it, neither the row of games nor the row of packages is shown.
   */
  hasEpins: boolean
  onTab: (tab: MarketTab) => void
}

/** A few items of each kind, with links to the rest. */
export function FeaturedTab({ games, isLoading, hasEpins, onTab }: FeaturedTabProps) {
  const { t } = useMarketText()
  const cosmetics = useMarketCatalog('cosmetic', true)
  const packs = useMarketCatalog('epin', true, hasEpins)
  const quests = useQuests()
  const { buy, dialog } = useBuying()

  // A first page of 20 items gives a row of 8, one of 5 gives all 5, and a query without data
  // gives an empty row.
  const firstItems = ({ data }: typeof cosmetics) => data?.pages[0]?.items.slice(0, ROW_LENGTH) ?? []
  const shownCosmetics = firstItems(cosmetics)
  const shownPacks = hasEpins ? firstItems(packs) : []
  // Also false while the quests are being read or could not be, which hides their section.
  const hasQuests = Boolean(quests.data?.quests.length)
  // The keys must come from the card callback, because its results are the direct children of the
  // list.
  const row = (items: MarketItem[], card: (item: MarketItem) => ReactNode) => (
    <ul className="eco-grid eco-grid--row">{items.map(card)}</ul>
  )

  const isReading = isLoading || cosmetics.isPending || quests.isPending
  if (!isReading && games.length + shownCosmetics.length + shownPacks.length === 0 && !hasQuests) {
    // Only when both reads have brought data is it certain that there is nothing; otherwise an
    // empty page would hide a failure.
    if (cosmetics.data && quests.data) {
      return <EmptyState kind="no-messages" title={t('emptyFeatured')} description={null} />
    }
    // Reads both again, even if only one of them has failed.
    return <ReadFailure onRetry={() => void Promise.all([cosmetics.refetch(), quests.refetch()])} />
  }
  return (
    <>
      {hasEpins && (isLoading || games.length > 0) && (
        <MarketSection id="market-games" title={t('games.title')} onSeeAll={() => onTab('epin')}>
          <MarketGameGrid games={games.slice(0, ROW_LENGTH)} isLoading={isLoading} />
        </MarketSection>
      )}
      {(cosmetics.isPending || shownCosmetics.length > 0) && (
        <MarketSection id="market-cosmetics" title={t('rows.cosmetics')} onSeeAll={() => onTab('cosmetics')}>
          {cosmetics.isPending ? (
            <CardSkeletons height={300} />
          ) : (
            row(shownCosmetics, (item) => <ItemCard key={item.id} item={item} onBuy={buy(item)} />)
          )}
        </MarketSection>
      )}
      {shownPacks.length > 0 && (
        <MarketSection id="market-packs" title={t('rows.packages')} onSeeAll={() => onTab('epin')}>
          {row(shownPacks, (item) => (
            <PackageCard key={item.id} item={item} onBuy={buy(item)} />
          ))}
        </MarketSection>
      )}
      {hasQuests && (
        <MarketSection id="market-quests" title={t('rows.quests')} onSeeAll={() => onTab('quests')}>
          <QuestList limit={SHOWN_QUESTS} />
        </MarketSection>
      )}
      {dialog}
    </>
  )
}
