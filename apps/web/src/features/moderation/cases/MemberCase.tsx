import { useMemo } from 'react'
import type { Snowflake } from '../../../core/records'
import { SettingsSkeleton } from '../../../shell/settingsKit'
import { useModerationUser } from '../api'
import { NO_USERS, useModerationNames } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { CaseFrame, CaseNotFound, isNotFoundError } from './CaseFrame'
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
      <div className="mod-case-columns">
        <div className="mod-case-main">
          {record && <HistoryPanel cases={record.cases} reportId={null} name={name} />}
          {!record && !error && <SettingsSkeleton rows={4} />}
        </div>
        <div className="mod-case-side">
          <CaseSidebar
            communityId={communityId}
            userId={userId}
            record={query}
            isActionWanted={isActionWanted}
            name={name}
          />
        </div>
      </div>
    </CaseFrame>
  )
}
