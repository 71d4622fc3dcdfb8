import { isOpenReport, type ModerationUserRecord, type Report } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import type { UseQueryResult } from '@tanstack/react-query'
import { LoadedData } from '../../../shell/settingsKit'
import { ModerationPanel } from '../parts/ModerationPanel'
import type { ModerationNames } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { ActionsPanel } from './ActionsPanel'
import { MemberCard } from './MemberCard'
import type { MessageReference } from './messageState'
import { NotesPanel } from './NotesPanel'

interface CaseSidebarProps {
  communityId: Snowflake
  /** Null for a report that concerns no person. */
  userId: Snowflake | null
  record: UseQueryResult<ModerationUserRecord>
  report?: Report
  message?: MessageReference | null
  isActionWanted: boolean
  name: ModerationNames['name']
}

/** The person whom a case concerns, and the possible actions. */
export function CaseSidebar({
  communityId,
  userId,
  record: query,
  report,
  message = null,
  isActionWanted,
  name,
}: CaseSidebarProps) {
  const { t } = useModerationI18n()
  if (!userId) {
    return (
      <ModerationPanel id="mod-user" title={t('case.userTitle')}>
        <p className="qv-t-sm qv-c-3">{t('case.noUser')}</p>
      </ModerationPanel>
    )
  }
  return (
    <LoadedData query={query} rows={4} avatars>
      {(record) => (
        <>
          <MemberCard communityId={communityId} record={record} />
          <ActionsPanel
            communityId={communityId}
            record={record}
            message={message}
            openReportId={report && isOpenReport(report) ? report.id : null}
            isWanted={isActionWanted}
          />
          <NotesPanel communityId={communityId} record={record} reportId={report?.id ?? null} name={name} />
        </>
      )}
    </LoadedData>
  )
}
