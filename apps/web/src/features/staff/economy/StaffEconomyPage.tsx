/*
 * Shows the economy section: one header with a tab switch, and the chosen tab's content beneath
 * it. The chosen tab is local state that starts at the overview and is not kept in the address. A
 * single map from tab name to component gives the type of the state, the options of the switch and
 * the component to render.
 */
import { Segmented } from '@kelva/ui'
import { useState } from 'react'
import { StaffSectionHeader, useStaffI18n } from '../kit'
import { EconomyOverviewTab } from './overview/EconomyOverviewTab'
import { RiskFlagsTab } from './risk/RiskFlagsTab'
import { EconomyRulesTab } from './rules/EconomyRulesTab'
import { EconomySettingsTab } from './settings/EconomySettingsTab'
import './economy.css'

/**
 * The key order is the order of the buttons, and each key completes a text key under economy.tab,
 * so a new tab needs a text too.
 */
const TABS = {
  overview: EconomyOverviewTab,
  rules: EconomyRulesTab,
  risk: RiskFlagsTab,
  settings: EconomySettingsTab,
} as const
type Tab = keyof typeof TABS

/** How much ZEL is earned, what that costs, and who may be cheating. */
export function StaffEconomyPage() {
  const { t } = useStaffI18n()
  const [tab, setTab] = useState<Tab>('overview')
  // React unmounts the old tab when the component changes, so its local state, such as the filter
  // of the risk flags, starts afresh on return.
  const TabContent = TABS[tab]
  return (
    <>
      <StaffSectionHeader
        title={t('sections.economy')}
        description={t('economy.lead')}
        actions={
          <Segmented
            label={t('economy.tabs')}
            value={tab}
            options={(Object.keys(TABS) as Tab[]).map((value) => ({ value, label: t(`economy.tab.${value}`) }))}
            onValueChange={setTab}
          />
        }
      />
      <TabContent />
    </>
  )
}
