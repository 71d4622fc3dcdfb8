import { PRIVACY_FILTERS, type PrivacyFilter } from '@kelva/contract/staff/choices'
import { Banner, Button, EmptyState, Segmented } from '@kelva/ui'
import { useState } from 'react'
import { StaffList, useStaffI18n } from '../kit'
import { usePrivacyRequests, usePrivacyStatus } from './api'
import { NewPrivacyRequestDialog } from './NewPrivacyRequestDialog'
import { PrivacyRequestRow } from './PrivacyRequestRow'
import '../kit/staffLists.css'

export function PrivacyRequestList() {
  const { t } = useStaffI18n()
  const [filter, setFilter] = useState<PrivacyFilter>('open')
  const [isAdding, setIsAdding] = useState(false)
  const query = usePrivacyRequests(filter)
  const changeStatus = usePrivacyStatus(filter)
  const newest = query.data?.pages[0]?.counts
  // The counts are the same in every filter, so they stay while another one loads.
  const [counts, setCounts] = useState(newest)
  if (newest && newest !== counts) setCounts(newest)

  function labelOf(value: PrivacyFilter): string {
    if (counts && (value === 'open' || value === 'overdue')) {
      return t(`privacy.filters.${value}Count`, { count: counts[value] })
    }
    return t(`privacy.filters.${value}`)
  }

  return (
    <>
      <div className="staff-privacy-bar">
        <Segmented
          label={t('privacy.filter')}
          value={filter}
          options={PRIVACY_FILTERS.map((value) => ({ value, label: labelOf(value) }))}
          onValueChange={setFilter}
        />
        <Button icon="plus" onClick={() => setIsAdding(true)}>
          {t('privacy.new')}
        </Button>
      </div>
      {counts && counts.overdue > 0 && (
        <Banner tone="danger" icon="warning">
          {t('privacy.overdueBanner', { count: counts.overdue })}
        </Banner>
      )}
      <StaffList
        query={query}
        avatars={false}
        empty={
          <EmptyState
            kind="no-messages"
            size={90}
            headingLevel={2}
            title={t('privacy.empty')}
            description={t('privacy.emptyHelp')}
          />
        }
      >
        {(requests) => (
          <ul className="staff-items">
            {requests.map((request) => (
              <PrivacyRequestRow
                key={request.id}
                r={request}
                onStatus={(status, known) => changeStatus(request.id, status, known)}
              />
            ))}
          </ul>
        )}
      </StaffList>
      {isAdding && <NewPrivacyRequestDialog onClose={() => setIsAdding(false)} />}
    </>
  )
}
