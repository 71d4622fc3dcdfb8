import { Segmented } from '@kelva/ui'
import { useState } from 'react'
import { StaffSectionHeader, useStaffI18n } from '../kit'
import { LegalHoldList } from './LegalHoldList'
import { PrivacyRequestList } from './PrivacyRequestList'
import './privacy.css'

const TABS = ['requests', 'holds'] as const
type Tab = (typeof TABS)[number]

/** People's requests about their data, with the legal deadline, and the accounts with a legal hold. */
export function PrivacyPage() {
  const { t } = useStaffI18n()
  const [tab, setTab] = useState<Tab>('requests')
  return (
    <>
      <StaffSectionHeader
        title={t('sections.privacy')}
        description={t('privacy.lead')}
        actions={
          <Segmented
            label={t('privacy.tabs')}
            value={tab}
            options={TABS.map((value) => ({ value, label: t(`privacy.${value}`) }))}
            onValueChange={setTab}
          />
        }
      />
      {tab === 'requests' ? <PrivacyRequestList /> : <LegalHoldList />}
    </>
  )
}
