import type { MarketItem } from '@kelva/contract/market'
import { Banner, EmptyState } from '@kelva/ui'
import { useEffect } from 'react'
import { useSearchParams } from 'react-router'
import { PackageCard } from '../items/PackageCard'
import { useBuying } from '../items/useBuying'
import { useMarketText } from '../useMarketText'
import './game.css'

interface GamePacksProps {
  items: readonly MarketItem[]
  /** Whether they can be bought for lira. */
  isOpen: boolean
}

/** The packs of a game; a link may point at one of them. */
export function GamePacks({ items, isOpen }: GamePacksProps) {
  const { t } = useMarketText()
  const packageId = useSearchParams()[0].get('package')
  const { buy, dialog } = useBuying()

  // biome-ignore lint/correctness/useExhaustiveDependencies: the pack may come later, but a new price must not scroll.
  useEffect(() => {
    if (packageId) document.getElementById(`package-${packageId}`)?.scrollIntoView({ block: 'center' })
  }, [packageId, items.length])

  return (
    <section className="eco-pack-section">
      {!isOpen && (
        <Banner tone="accent" icon="info">
          {t('game.salesSoon')}
        </Banner>
      )}
      <h2 className="qv-t-h2">{t('game.packages')}</h2>
      {items.length === 0 ? (
        <EmptyState kind="no-messages" size={120} headingLevel={3} title={t('game.noPackages')} description={null} />
      ) : (
        <ul className="eco-packs">
          {items.map((item) => (
            <PackageCard key={item.id} item={item} highlighted={item.id === packageId} onBuy={buy(item)} />
          ))}
        </ul>
      )}
      {dialog}
    </section>
  )
}
