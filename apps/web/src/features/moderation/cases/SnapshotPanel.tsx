import type { ReportContext, ReportTargetType } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { RelativeTime } from '../../../shell/parts/dates'
import { Facts } from '../parts/Facts'
import { ModerationMarkdownScope } from '../parts/ModerationMarkdownScope'
import { ModerationPanel } from '../parts/ModerationPanel'
import { ReportSnapshotPreview } from '../parts/ReportSnapshotPreview'
import { useModerationI18n } from '../parts/texts'
import { messageState } from './messageState'
import { RoleBadges } from './RoleBadges'

export const SNAPSHOT_TITLES: Record<ReportTargetType, string> = {
  MESSAGE: 'case.snapshot',
  USER: 'case.snapshotUser',
  COMMUNITY: 'case.snapshotCommunity',
  CINEMA_SALON: 'case.snapshotSalon',
}

interface SnapshotPanelProps {
  communityId: Snowflake
  context: ReportContext
}

/** The reported content as it was then, even if it has been changed or deleted since. */
export function SnapshotPanel({ communityId, context }: SnapshotPanelProps) {
  const { t } = useModerationI18n()
  const { report } = context
  const { targetType, snapshot } = report
  const state = targetType === 'MESSAGE' ? messageState(context) : 'unknown'
  return (
    <ModerationPanel id="mod-snapshot" title={t(SNAPSHOT_TITLES[targetType])}>
      {state === 'edited' && <p className="qv-t-sm qv-c-2">{t('case.snapshotEdited')}</p>}
      {state === 'deleted' && <p className="qv-t-sm qv-c-2">{t('case.snapshotDeleted')}</p>}
      <ModerationMarkdownScope communityId={communityId}>
        <ReportSnapshotPreview report={report} />
      </ModerationMarkdownScope>
      {targetType === 'USER' && <PersonThen communityId={communityId} context={context} />}
      {targetType === 'COMMUNITY' && snapshot.community?.description && (
        <p className="qv-t-body">{snapshot.community.description}</p>
      )}
    </ModerationPanel>
  )
}

function PersonThen({ communityId, context }: SnapshotPanelProps) {
  const { t } = useModerationI18n()
  const { user, member } = context.report.snapshot
  return (
    <Facts
      facts={[
        [t('case.accountCreated'), user && <RelativeTime date={user.createdAt} />],
        [t('case.joined'), member && <RelativeTime date={member.joinedAt} />],
        [t('case.roles'), member && <RoleBadges communityId={communityId} roleIds={member.roleIds} />],
        [t('case.membership'), !member && t('case.notMemberThen')],
      ]}
    />
  )
}
