import type { ReportWithUsers } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { RelativeTime } from '../../../shell/parts/dates'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import {
  CaseColumns,
  CaseFrame,
  CaseNotFound,
  Facts,
  isNotFoundError,
  ModerationMarkdownScope,
  ModerationPanel,
  ReportCard,
  ReportSnapshotPreview,
  SNAPSHOT_TITLES,
  useModerationI18n,
  useModerationNames,
  useStaffReport,
} from '../../moderation'
import { CopyableCode, useStaffI18n } from '../kit'
import { PlatformActions } from './PlatformActions'
import { ReportedCommunity, ReportedPerson } from './ReportedSides'

interface StaffReportCaseProps {
  reportId: Snowflake
  onBack: () => void
}

/** One report with everything that the platform's staff need for a decision. */
export function StaffReportCase({ reportId, onBack }: StaffReportCaseProps) {
  const { t } = useModerationI18n()
  const { data: report, error, refetch } = useStaffReport(reportId)
  if (isNotFoundError(error)) return <CaseNotFound title={t('case.reportNotFound')} onBack={onBack} />
  const title = report
    ? t('case.titleReport', { reason: t(`reasons.${report.reason}.label`) })
    : t(error ? 'case.loadFailed' : 'case.loading')
  return (
    <CaseFrame title={title} onBack={onBack}>
      {Boolean(error) && <LoadErrorCallout error={error} onRetry={refetch} />}
      {report ? <Loaded report={report} /> : !error && <SettingsSkeleton rows={5} avatars />}
    </CaseFrame>
  )
}

/** A request for access to a private conversation needs the report's id. */
function ReportId({ id }: { id: Snowflake }) {
  const { t } = useStaffI18n()
  const texts = { copy: t('reports.copyId'), copied: t('reports.idCopied'), failed: t('reports.idNotCopied') }
  return <CopyableCode code={id} texts={texts} />
}

function Loaded({ report }: { report: ReportWithUsers }) {
  const { t } = useModerationI18n()
  const { t: staffText } = useStaffI18n()
  const { communityId = null, users } = report
  const { name } = useModerationNames(
    communityId,
    useMemo(() => Object.values(users ?? {}), [users]),
  )
  const communityName = useGatewayStore((state) => communityId && (state.communities[communityId]?.name ?? communityId))
  const queue = communityName ? t('staff.queueCommunity', { name: communityName }) : t('staff.queuePlatform')
  return (
    <CaseColumns
      side={
        <>
          <ReportedPerson report={report} />
          <PlatformActions report={report} name={name} />
          <ReportedCommunity report={report} />
        </>
      }
    >
      <ReportCard
        report={report}
        name={name}
        facts={[
          [t('case.queue'), queue],
          [staffText('reports.id'), <ReportId key="id" id={report.id} />],
        ]}
      />
      <Snapshot report={report} />
    </CaseColumns>
  )
}

function Snapshot({ report }: { report: ReportWithUsers }) {
  const { t } = useModerationI18n()
  const { targetType, communityId, snapshot } = report
  const channel = snapshot.message?.channelName
  return (
    <ModerationPanel id="staff-snapshot" title={t(SNAPSHOT_TITLES[targetType])}>
      {channel && <p className="qv-t-sm qv-c-3">{t('staff.channel', { channel })}</p>}
      <ModerationMarkdownScope communityId={communityId ?? null}>
        <ReportSnapshotPreview report={report} />
      </ModerationMarkdownScope>
      {targetType === 'USER' && snapshot.user && (
        <Facts facts={[[t('case.accountCreated'), <RelativeTime key="at" date={snapshot.user.createdAt} />]]} />
      )}
    </ModerationPanel>
  )
}
