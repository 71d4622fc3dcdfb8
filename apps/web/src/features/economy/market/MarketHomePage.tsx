/*
 * Frames the market with its top bar and shows either the shop or a notice that it is closed. The
 * shop reads the home data once and hands the games and the epin flag down to the tabs, while the
 * tabs read their own lists. The chosen tab comes from useMarketTab, and only that tab is mounted.
 */
import { Banner, Button, Segmented, Skeleton, Topbar } from '@kelva/ui'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useMarketEnabled } from '../../../core/server/platformConfig'
import { NotificationBell } from '../../../shell/NotificationBell'
import { useMarketHome } from '../api'
import { QuestList } from '../quests/QuestList'
import { useMarketText } from '../useMarketText'
import { WalletChip } from '../wallet/WalletChip'
import { CatalogGrid } from './CatalogGrid'
import { EpinTab } from './EpinTab'
import { FeaturedTab } from './FeaturedTab'
import { HeroCarousel } from './HeroCarousel'
import { MARKET_TABS, useMarketTab } from './marketTab'
import { OrdersTab } from './OrdersTab'
import './market.css'

export function MarketHomePage() {
  const { t } = useMarketText()
  // Shop is mounted only while this is true, so a closed market does not run the hooks that read
  // the home data.
  const isOpen = useMarketEnabled()
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('title')}>
      <Topbar
        icon="gift"
        title={t('title')}
        description={t('lead')}
        actions={
          <>
            <WalletChip />
            <NotificationBell />
          </>
        }
      />
      <div className="eco-home">
        <div className="eco-home-body">
          {isOpen ? (
            <Shop />
          ) : (
            <Banner tone="accent" icon="info">
              {t('closed')}
            </Banner>
          )}
        </div>
      </div>
    </main>
  )
}

function Shop() {
  const { t } = useMarketText()
  const errorText = useApiErrorText()
  // The query library sets isLoadingError only when the first read fails. If a later one fails,
  // the data already there stays on screen without the banner.
  const { data: home, isPending, isLoadingError, error, refetch } = useMarketHome()
  // While the data is missing, these defaults give no slides, no games and no epin tab; the tabs
  // below can still be used.
  const { slides = [], games = [], epinTab: hasEpins = false } = home ?? {}
  const { tab, setTab, markedId } = useMarketTab(hasEpins)
  // Every value in MARKET_TABS needs a text under tabs. The epin option appears only once the home
  // data has confirmed it.
  const options = MARKET_TABS.filter((value) => value !== 'epin' || hasEpins).map((value) => ({
    value,
    label: t(`tabs.${value}`),
  }))
  return (
    <>
      {isPending ? <Skeleton className="eco-hero-skeleton" r="var(--radius-2xl)" /> : <HeroCarousel slides={slides} />}
      {isLoadingError && (
        <Banner
          tone="danger"
          icon="warning"
          action={
            <Button size="sm" variant="secondary" onClick={() => void refetch()}>
              {t('retry')}
            </Button>
          }
        >
          {errorText(error)}
        </Banner>
      )}
      <Segmented label={t('tabs.label')} value={tab} onValueChange={setTab} options={options} />
      {tab === 'featured' && <FeaturedTab games={games} isLoading={isPending} hasEpins={hasEpins} onTab={setTab} />}
      {tab === 'epin' && <EpinTab games={games} isLoading={isPending} />}
      {tab === 'cosmetics' && <CatalogGrid type="cosmetic" markedId={markedId} />}
      {tab === 'quests' && <QuestList />}
      {tab === 'orders' && <OrdersTab />}
    </>
  )
}
