/*
 * Lists the items of one catalog type as cards and scrolls to the one that a link has marked. The
 * loaded pages are joined into one list, a card starts its purchase through useBuying, and the one
 * confirmation dialog is rendered beside the grid. A skeleton, a failure or an empty state stands
 * in until there are cards.
 */
import type { Snowflake } from '@kelva/contract/records'
import { EmptyState } from '@kelva/ui'
import { useEffect } from 'react'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { type CatalogType, useMarketCatalog } from '../api'
import { ItemCard } from '../items/ItemCard'
import { useBuying } from '../items/useBuying'
import { useMarketText } from '../useMarketText'
import { CardSkeletons } from './CardSkeletons'
import { ReadFailure } from './ReadFailure'
import './market.css'

interface CatalogGridProps {
  type: CatalogType
  /** The item that a link has pointed at. */
  markedId?: Snowflake | null
}

/** Everything of one type that is on sale. */
export function CatalogGrid({ type, markedId }: CatalogGridProps) {
  const { t } = useMarketText()
  const catalog = useMarketCatalog(type)
  const { buy, dialog } = useBuying()
  const items = catalog.data?.pages.flatMap((page) => page.items) ?? []

  // biome-ignore lint/correctness/useExhaustiveDependencies: the item may be on a later page.
  useEffect(() => {
    // Finds nothing while the marked card is not rendered yet; the effect runs again when the
    // number of items changes.
    if (markedId) document.getElementById(`item-${markedId}`)?.scrollIntoView({ block: 'center' })
  }, [markedId, items.length])

  if (catalog.isPending) return <CardSkeletons height={300} />
  // Tested before the length, because a failed read also leaves the list empty.
  if (!catalog.data) return <ReadFailure onRetry={() => void catalog.refetch()} />
  if (items.length === 0) return <EmptyState kind="no-messages" title={t('empty')} description={null} />
  return (
    <>
      <ul className="eco-grid">
        {items.map((item) => (
          <ItemCard key={item.id} item={item} onBuy={buy(item)} />
        ))}
      </ul>
      <LoadMore byPress query={catalog} label={t('more')} />
      {dialog}
    </>
  )
}
