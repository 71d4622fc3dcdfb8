import { PRIVACY_REQUEST_STATUSES, type PrivacyRequestStatus } from '@kelva/contract/staff/choices'
import type { PrivacyRequest } from '@kelva/contract/staff/privacy'
import { Badge, type BadgeTone, Button } from '@kelva/ui'
import { Link } from 'react-router'
import { path } from '../../../core/server/api'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { StatusChoice } from '../inbox/StatusChoice'
import { mailLink, ReasonConfirmDialog, useLastingDialog, useStaffI18n } from '../kit'
import { useResolution } from './api'
import { daysUntil } from './fields'
import '../kit/staffLists.css'

const SOON_DAYS = 7

const PRIVACY_STATUS_TONES: Record<PrivacyRequestStatus, BadgeTone> = {
  OPEN: 'warning',
  IN_PROGRESS: 'accent',
  DONE: 'success',
  REJECTED: 'outline',
}

interface PrivacyRequestRowProps {
  r: PrivacyRequest
  onStatus: (status: PrivacyRequestStatus, known: PrivacyRequestStatus) => Promise<unknown>
}

export const PrivacyRequestRow = recordRow(function PrivacyRequestRow({ r, onStatus }: PrivacyRequestRowProps) {
  const { t } = useStaffI18n()
  const openDialog = useLastingDialog()
  const { user, details, resolution, handledBy } = r
  return (
    <li className="staff-item">
      <div className="staff-item-head staff-privacy-head">
        <Badge>{t(`privacy.kinds.${r.kind}`)}</Badge>
        <span className="qv-t-label">{r.requesterName}</span>
        <a href={mailLink(r.requesterEmail)} className="qv-link qv-t-sm">
          {r.requesterEmail}
        </a>
        {user && (
          <Link to={path`/staff/users/${user.id}`} className="qv-link qv-t-sm">
            {`@${user.username}`}
          </Link>
        )}
        <PrivacyDueBadge r={r} />
      </div>
      {details && <p className="qv-t-sm staff-item-text">{details}</p>}
      {resolution && (
        <p className="qv-t-sm qv-c-2 staff-item-text">{t('privacy.resolutionShown', { text: resolution })}</p>
      )}
      <span className="qv-t-caption qv-c-3">
        {`${t(`privacy.channels.${r.channel}`)} · ${t('privacy.received')} `}
        <RelativeTime date={r.receivedAt} />
        {handledBy && ` · ${t('privacy.handledBy', { name: handledBy.displayName })}`}
      </span>
      <div className="staff-item-foot">
        <StatusChoice
          label={t('privacy.statusLabel')}
          stored={r.status}
          options={PRIVACY_REQUEST_STATUSES.map((value) => ({ value, label: t(`privacy.status.${value}`) }))}
          onStatus={onStatus}
        />
        <Button
          size="sm"
          variant="ghost"
          onClick={() => openDialog((close) => <ResolutionDialog r={r} onClose={close} />)}
        >
          {t('privacy.writeResolution')}
        </Button>
      </div>
    </li>
  )
}, 'li')

function ResolutionDialog({ r, onClose }: { r: PrivacyRequest; onClose: () => void }) {
  const { t } = useStaffI18n()
  const save = useResolution(r)
  return (
    <ReasonConfirmDialog
      title={t('privacy.resolutionTitle')}
      description={t('privacy.resolutionHelp')}
      confirmLabel={t('actions.save')}
      reasonLabel={t('privacy.resolution')}
      reasonHelp={t('privacy.resolutionNote')}
      onConfirm={save}
      onClose={onClose}
    />
  )
}

/** The time left for an answer, or the result of the request. */
function PrivacyDueBadge({ r }: { r: PrivacyRequest }) {
  const { t } = useStaffI18n()
  if (r.closedAt) return <Badge tone={PRIVACY_STATUS_TONES[r.status]}>{t(`privacy.status.${r.status}`)}</Badge>
  const days = daysUntil(r.dueAt, Date.now())
  if (days < 0) return <Badge tone="danger">{t('privacy.overdue', { count: -days })}</Badge>
  return <Badge tone={days <= SOON_DAYS ? 'warning' : 'neutral'}>{t('privacy.daysLeft', { count: days })}</Badge>
}
