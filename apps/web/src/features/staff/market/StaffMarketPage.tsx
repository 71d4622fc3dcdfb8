import { Segmented } from '@kelva/ui'
import { useState } from 'react'
import { StaffSectionHeader, useStaffI18n } from '../kit'
import { MarketCatalogTab } from './catalog/MarketCatalogTab'
import { MarketGamesTab } from './games/MarketGamesTab'
import { MarketOrdersTab } from './orders/MarketOrdersTab'
import { MarketReviewsTab } from './orders/MarketReviewsTab'
import { MarketProvidersTab } from './providers/MarketProvidersTab'
import { StaffQuestsTab } from './quests/StaffQuestsTab'
import { StorefrontSlidesTab } from './slides/StorefrontSlidesTab'

const TABS = {
  catalog: ['market.catalog', MarketCatalogTab],
  games: ['market.games.title', MarketGamesTab],
  storefront: ['market.slides.title', StorefrontSlidesTab],
  orders: ['market.orders', MarketOrdersTab],
  reviews: ['market.reviews.title', MarketReviewsTab],
  quests: ['market.quests.title', StaffQuestsTab],
  providers: ['market.providers.title', MarketProvidersTab],
} as const
type Tab = keyof typeof TABS

/** The administration of the market. */
export function StaffMarketPage() {
  const { t } = useStaffI18n()
  const [tab, setTab] = useState<Tab>('catalog')
  const [, TabContent] = TABS[tab]
  return (
    <>
      <StaffSectionHeader
        title={t('sections.market')}
        description={t('market.lead')}
        actions={
          <Segmented
            label={t('market.tabs')}
            value={tab}
            options={(Object.keys(TABS) as Tab[]).map((value) => ({ value, label: t(TABS[value][0]) }))}
            onValueChange={setTab}
          />
        }
      />
      <TabContent />
    </>
  )
}
