import type { ReportContext } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { useMissingMembers } from '../../../core/people/useMissingMembers'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import { useModerationUser, useReportContext } from '../api'
import { useModerationNames } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { ReportCard } from '../queue/ReportCard'
import { CaseColumns, CaseFrame, CaseNotFound, isNotFoundError } from './CaseFrame'
import { CaseSidebar } from './CaseSidebar'
import { ContextPanel } from './ContextPanel'
import { HistoryPanel } from './HistoryPanel'
import { messageReference } from './messageState'
import { SnapshotPanel } from './SnapshotPanel'

interface ReportCaseProps {
  communityId: Snowflake
  reportId: Snowflake
  isActionWanted: boolean
  onBack: () => void
}

/** One report with everything that a moderator needs for a decision. */
export function ReportCase({ reportId, ...props }: ReportCaseProps) {
  const { t } = useModerationI18n()
  const { communityId, isActionWanted, onBack } = props
  const { data: context, error, refetch } = useReportContext(communityId, reportId)
  if (isNotFoundError(error)) return <CaseNotFound title={t('case.reportNotFound')} onBack={onBack} />
  const title = context
    ? t('case.titleReport', { reason: t(`reasons.${context.report.reason}.label`) })
    : t(error ? 'case.loadFailed' : 'case.loading')
  return (
    <CaseFrame title={title} onBack={onBack} leavesFocus={isActionWanted}>
      {context && <Loaded context={context} {...props} />}
      {!context &&
        (error ? <LoadErrorCallout error={error} onRetry={refetch} /> : <SettingsSkeleton rows={6} avatars />)}
    </CaseFrame>
  )
}

function Loaded({
  communityId,
  context,
  isActionWanted,
}: Omit<ReportCaseProps, 'reportId' | 'onBack'> & { context: ReportContext }) {
  const { report, reporter, user, messages } = context
  const known = useMemo(() => [reporter, user?.user].filter((one) => one != null), [reporter, user])
  const { name } = useModerationNames(communityId, known)
  // The report names its moderator, and those who deleted messages, only by their identifiers.
  const { assigneeId } = report
  const moderators = useMemo(
    () => [assigneeId, ...messages.map(({ deleted }) => deleted?.by)].filter((id) => id != null),
    [assigneeId, messages],
  )
  useMissingMembers(communityId, moderators)
  const userId = user?.user.id ?? report.targetUserId ?? null
  const record = useModerationUser(communityId, userId)
  return (
    <CaseColumns
      side={
        <CaseSidebar
          communityId={communityId}
          userId={userId}
          record={record}
          report={report}
          message={messageReference(context)}
          isActionWanted={isActionWanted}
          name={name}
        />
      }
    >
      <ReportCard report={report} name={(id) => (reporter && id === reporter.id ? reporter.displayName : name(id))} />
      {report.targetType === 'MESSAGE' && <ContextPanel communityId={communityId} context={context} name={name} />}
      <SnapshotPanel communityId={communityId} context={context} />
      {record.data && <HistoryPanel cases={record.data.cases} reportId={report.id} name={name} />}
    </CaseColumns>
  )
}
