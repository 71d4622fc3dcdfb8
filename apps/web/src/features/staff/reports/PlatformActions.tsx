import { isOpenReport, type Report } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Button } from '@kelva/ui'
import type { IconName } from '@kelva/ui/icons'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { ModerationPanel, useReportNote } from '../../moderation'
import { isHeld, ReasonConfirmDialog, useStaffI18n, useStaffPermission, useStaffWrite } from '../kit'
import { SuspendCommunityDialog } from '../suspensions/SuspendCommunityDialog'
import { SuspendUserDialog } from '../suspensions/SuspendUserDialog'
import { useReportActions } from './api'
import { reportedPerson } from './ReportedSides'
import './reports.css'

type Action = 'removeMessage' | 'suspendUser' | 'suspendCommunity'

const LOOKS: Record<Action, { icon: IconName; testId: string }> = {
  removeMessage: { icon: 'delete', testId: 'staff-remove-message' },
  suspendUser: { icon: 'block', testId: 'staff-report-suspend-user' },
  suspendCommunity: { icon: 'block', testId: 'staff-report-suspend-community' },
}

interface PlatformActionsProps {
  report: Report
  name: (id: Snowflake | null | undefined) => string
}

/** Actions that moderators of communities do not have. */
export function PlatformActions({ report, name }: PlatformActionsProps) {
  const { t } = useStaffI18n()
  const mayRemove = useStaffPermission('reports.manage')
  const maySuspendUsers = useStaffPermission('users.suspend')
  const maySuspendCommunities = useStaffPermission('communities.suspend')
  const [asking, setAsking] = useState<Action | null>(null)
  const { targetType, targetUserId, communityId, snapshot } = report
  const close = () => setAsking(null)

  const captions: Partial<Record<Action, string>> = {}
  if (targetType === 'MESSAGE' && mayRemove) captions.removeMessage = 'removeHelp'
  if (targetUserId && maySuspendUsers) {
    captions.suspendUser = isOpenReport(report) ? 'suspendUserHelp' : 'suspendUserClosedHelp'
  }
  const isAboutCommunity = targetType === 'COMMUNITY' || communityId || snapshot.community
  if (isAboutCommunity && maySuspendCommunities) {
    captions.suspendCommunity = 'suspendCommunityHelp'
  }
  const actions = Object.entries(captions) as [Action, string][]
  if (actions.length === 0) return null
  return (
    <ModerationPanel id="staff-actions" title={t('reports.platformActions')}>
      {actions.map(([action, caption]) => (
        <div key={action} className="staff-report-action">
          <p className="qv-t-caption qv-c-3">{t(`reports.${caption}`)}</p>
          <Button
            size="sm"
            variant="danger"
            icon={LOOKS[action].icon}
            data-testid={LOOKS[action].testId}
            onClick={() => setAsking(action)}
          >
            {t(`reports.${action}`)}
          </Button>
        </div>
      ))}
      {asking === 'removeMessage' && <RemoveMessageDialog report={report} onClose={close} />}
      {asking === 'suspendUser' && targetUserId && (
        <ReportSuspendUserDialog
          report={report}
          userId={targetUserId}
          name={reportedPerson(report)?.displayName || name(targetUserId)}
          onClose={close}
        />
      )}
      {asking === 'suspendCommunity' && <ReportSuspendCommunityDialog report={report} onClose={close} />}
    </ModerationPanel>
  )
}

interface DialogProps {
  report: Report
  onClose: () => void
}

function RemoveMessageDialog({ report, onClose }: DialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const { removeMessage } = useReportActions(report)
  const { note, setNote } = useReportNote(report.id)

  async function remove(reason: string) {
    await write(() => removeMessage(reason), { done: t('reports.removed') })
    setNote('')
  }

  return (
    <ReasonConfirmDialog
      title={t('reports.removeTitle')}
      description={t('reports.removeDescription')}
      confirmLabel={t('reports.removeMessage')}
      destructive
      begun={note}
      onConfirm={remove}
      onClose={onClose}
    />
  )
}

function ReportSuspendUserDialog({ report, onClose, ...person }: DialogProps & { userId: Snowflake; name: string }) {
  const { suspendUser } = useReportActions(report)
  const { addNote } = useReportNote(isOpenReport(report) ? report.id : null)

  // The suspended person reads the reason, but not the note.
  async function suspend(...decision: Parameters<typeof suspendUser>) {
    const answer = await suspendUser(...decision)
    if (!isHeld(answer)) await addNote()
    return answer
  }

  const refresh = [
    ['staff', 'user'],
    ['staff', 'users'],
  ]
  return <SuspendUserDialog {...person} suspend={suspend} refresh={refresh} onClose={onClose} />
}

function ReportSuspendCommunityDialog({ report, onClose }: DialogProps) {
  const { suspendCommunity } = useReportActions(report)
  const { communityId, snapshot } = report
  const known = useGatewayStore((state) => (communityId ? state.communities[communityId]?.name : undefined))
  return (
    <SuspendCommunityDialog
      // The identifier is still better than no name.
      name={snapshot.community?.name ?? known ?? communityId ?? ''}
      suspend={suspendCommunity}
      refresh={[['staff', 'community']]}
      onClose={onClose}
    />
  )
}
