import { EmptyState, Segmented } from '@kelva/ui'
import { useState } from 'react'
import { StaffList, StaffSectionHeader, useStaffI18n } from '../kit'
import { ApprovalCard } from './ApprovalCard'
import { type ApprovalView, useStaffApprovals } from './api'
import '../kit/staffLists.css'

const VIEWS = ['pending', 'history'] as const

/** The changes that wait for a second person, and the results of earlier ones. */
export function ApprovalsPage() {
  const { t } = useStaffI18n()
  const [view, setView] = useState<ApprovalView>('pending')
  const query = useStaffApprovals(view)
  return (
    <>
      <StaffSectionHeader
        title={t('sections.approvals')}
        description={t('approvals.lead')}
        actions={
          <Segmented
            label={t('approvals.view')}
            value={view}
            options={VIEWS.map((value) => ({ value, label: t(`approvals.views.${value}`) }))}
            onValueChange={setView}
          />
        }
      />
      <StaffList
        query={query}
        empty={
          <EmptyState
            kind="no-notifications"
            size={110}
            title={t(`approvals.empty.${view}`)}
            description={t('approvals.emptyText')}
          />
        }
      >
        {(approvals) => (
          <div className="staff-items">
            <h2 className="qv-sr">{t(`approvals.views.${view}`)}</h2>
            {approvals.map((approval) => (
              <ApprovalCard key={approval.id} approval={approval} />
            ))}
          </div>
        )}
      </StaffList>
    </>
  )
}
