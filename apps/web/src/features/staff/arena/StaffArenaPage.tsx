import { EmptyState, Segmented } from '@kelva/ui'
import { useState } from 'react'
import { StaffSectionHeader, useStaffI18n, useStaffPermission } from '../kit'
import { ArenaGamesTab } from './games/ArenaGamesTab'
import { ArenaOverviewTab } from './overview/ArenaOverviewTab'
import { ArenaReviewFlagsTab } from './reviews/ArenaReviewFlagsTab'
import { ArenaSettingsTab } from './settings/ArenaSettingsTab'

const TABS = {
  overview: ArenaOverviewTab,
  games: ArenaGamesTab,
  reviews: Reviews,
  settings: ArenaSettingsTab,
} as const
type Tab = keyof typeof TABS

/** The administration of the arena. */
export function StaffArenaPage() {
  const { t } = useStaffI18n()
  const [tab, setTab] = useState<Tab>('overview')
  const TabContent = TABS[tab]
  return (
    <>
      <StaffSectionHeader
        title={t('sections.arena')}
        description={t('arena.lead')}
        actions={
          <Segmented
            label={t('arena.tabs')}
            value={tab}
            options={(Object.keys(TABS) as Tab[]).map((value) => ({ value, label: t(`arena.tab.${value}`) }))}
            onValueChange={setTab}
          />
        }
      />
      <TabContent />
    </>
  )
}

/** People who may see the arena may lack the right to review its players. */
function Reviews() {
  const { t } = useStaffI18n()
  if (useStaffPermission('arena.moderate')) return <ArenaReviewFlagsTab />
  return <EmptyState kind="no-permission" headingLevel={2} title={t('noAccess.title')} description={null} />
}
