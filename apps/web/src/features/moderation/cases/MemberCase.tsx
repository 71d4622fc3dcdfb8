import type { Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { SettingsSkeleton } from '../../../shell/settingsKit'
import { useModerationUser } from '../api'
import { NO_USERS, useModerationNames } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { CaseColumns, CaseFrame, CaseNotFound, isNotFoundError } from './CaseFrame'
import { CaseSidebar } from './CaseSidebar'
import { HistoryPanel } from './HistoryPanel'

interface MemberCaseProps {
  communityId: Snowflake
  userId: Snowflake
  isActionWanted: boolean
  onBack: () => void
}

/** One person's history with the moderators of a community. */
export function MemberCase({ communityId, userId, isActionWanted, onBack }: MemberCaseProps) {
  const { t } = useModerationI18n()
  const query = useModerationUser(communityId, userId)
  const { data: record, error } = query
  const users = useMemo(() => (record ? [record.user] : NO_USERS), [record])
  const { name } = useModerationNames(communityId, users)
  if (isNotFoundError(error)) return <CaseNotFound title={t('case.userNotFound')} onBack={onBack} />
  const title = record
    ? t('case.titleUser', { name: record.member?.nickname || record.user.displayName })
    : t(error ? 'case.loadFailed' : 'case.loading')
  return (
    <CaseFrame title={title} onBack={onBack} leavesFocus={isActionWanted}>
      <CaseColumns
        side={
          <CaseSidebar
            communityId={communityId}
            userId={userId}
            record={query}
            isActionWanted={isActionWanted}
            name={name}
          />
        }
      >
        {record && <HistoryPanel cases={record.cases} reportId={null} name={name} />}
        {!record && !error && <SettingsSkeleton rows={4} />}
      </CaseColumns>
    </CaseFrame>
  )
}
