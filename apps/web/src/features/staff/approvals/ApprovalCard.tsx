import type { ApprovalRequest, ApprovalStatus } from '@kelva/contract/staff/governance'
import { Badge, type BadgeTone, Banner, Button } from '@kelva/ui'
import { Link } from 'react-router'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import {
  formatStaffDateTime,
  ReasonConfirmDialog,
  StaffPersonChip,
  staffQueryKeys,
  useLastingDialog,
  useStaffI18n,
  useStaffWrite,
} from '../kit'
import { type Decision, decide } from './api'
import { APPROVAL_TARGET_PATHS, approvalTitle } from './approvalText'
import '../kit/staffLists.css'

const STATUS_TONES: Record<ApprovalStatus, BadgeTone> = {
  PENDING: 'warning',
  APPROVED: 'success',
  REJECTED: 'danger',
  CANCELLED: 'outline',
  EXPIRED: 'outline',
}

interface ApprovalCardProps {
  approval: ApprovalRequest
  /** One level below the heading above it. */
  heading?: 'h2' | 'h3'
}

/** A change that needs or needed a second person, with the viewer's actions. */
export const ApprovalCard = recordRow(function ApprovalCard({ approval, heading: Heading = 'h2' }: ApprovalCardProps) {
  const { t, lang } = useStaffI18n()
  const { status, solo, targetType, targetId, targetLabel, reason, requestedBy, decidedBy, decisionNote } = approval
  const target = targetLabel ?? targetId
  const targetPath = APPROVAL_TARGET_PATHS[targetType]?.(targetId)
  const isPending = status === 'PENDING'
  return (
    <article className="staff-item">
      <header className="staff-item-head">
        <Heading className="qv-t-label">{approvalTitle(approval, t)}</Heading>
        <Badge tone={STATUS_TONES[status]}>{t(`approvals.status.${status}`)}</Badge>
        {solo && <Badge tone="outline">{t('approvals.solo')}</Badge>}
      </header>
      {targetPath ? (
        <Link to={targetPath} className="qv-link">
          {target}
        </Link>
      ) : (
        <span>{target}</span>
      )}
      <p className="qv-t-sm staff-item-text">{reason}</p>
      <div className="staff-item-head">
        <StaffPersonChip user={requestedBy} sub={t('approvals.opened')} />
        <span className="qv-t-caption qv-c-3">
          <RelativeTime date={approval.createdAt} />
          {isPending && (
            <>
              {` · ${t('approvals.expires')} `}
              <time dateTime={approval.expiresAt}>{formatStaffDateTime(approval.expiresAt, lang)}</time>
            </>
          )}
        </span>
      </div>
      {decidedBy && (
        <p className="qv-t-sm qv-c-3">
          {t('approvals.decidedBy', { name: decidedBy.displayName })}
          {decisionNote && ` — ${decisionNote}`}
        </p>
      )}
      {isPending && <Actions approval={approval} />}
    </article>
  )
})

function Actions({ approval }: { approval: ApprovalRequest }) {
  const { t } = useStaffI18n()
  const openDialog = useLastingDialog()
  const ask = (decision: Decision) =>
    openDialog((close) => <DecisionDialog approval={approval} decision={decision} onClose={close} />)
  const { canApprove, wouldBeSolo } = approval
  return (
    <>
      {canApprove && wouldBeSolo && (
        <Banner tone="warning" icon="warning">
          {t('approvals.soloWarning')}
        </Banner>
      )}
      {!canApprove && (
        <p className="qv-t-sm qv-c-3">{t(wouldBeSolo ? 'approvals.waiting' : 'approvals.cannotDecide')}</p>
      )}
      <div className="staff-item-foot">
        {canApprove && (
          <Button size="sm" onClick={() => ask('approve')}>
            {t('approvals.approve')}
          </Button>
        )}
        {canApprove && !wouldBeSolo && (
          <Button size="sm" variant="secondary" onClick={() => ask('reject')}>
            {t('approvals.reject')}
          </Button>
        )}
        {wouldBeSolo && (
          <Button size="sm" variant="secondary" onClick={() => ask('cancel')}>
            {t('approvals.withdraw')}
          </Button>
        )}
      </div>
    </>
  )
}

const DECISION_TEXTS: Record<Decision, [title: string, confirm: string]> = {
  approve: ['approvals.approveTitle', 'approvals.approve'],
  reject: ['approvals.rejectTitle', 'approvals.reject'],
  cancel: ['approvals.withdrawTitle', 'approvals.withdraw'],
}

/** An approval may have changed anything that the console shows. */
const TOUCHED = [staffQueryKeys.all]

interface DecisionDialogProps {
  approval: ApprovalRequest
  decision: Decision
  onClose: () => void
}

function DecisionDialog({ approval, decision, onClose }: DecisionDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const [title, confirm] = DECISION_TEXTS[decision]
  const what = `${approvalTitle(approval, t)} · ${approval.targetLabel ?? approval.targetId}`
  return (
    <ReasonConfirmDialog
      title={t(title)}
      description={decision === 'cancel' ? undefined : what}
      confirmLabel={t(confirm)}
      destructive={decision === 'approve' && approval.action !== 'STAFF_ROLE_SET'}
      reasonOptional
      isOnce
      onConfirm={(note) => write(() => decide(approval.id, decision, note), { done: null, refresh: TOUCHED })}
      onClose={onClose}
    />
  )
}
