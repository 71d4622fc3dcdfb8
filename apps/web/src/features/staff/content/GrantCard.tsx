/*
 * Shows one request for access to a private conversation: its place, status, reason, basis and
 * times, and below them the actions its state allows. Viewing opens inside the card, while closing
 * and recording a notice use dialogs that outlive it. Both of these wait for the server and then
 * refresh the grants, so the card changes through the new data and not by itself.
 */
import {
  type ContentAccessGrant,
  GRANT_NOTICES,
  type GrantNotice,
  type GrantStatus,
} from '@kelva/contract/staff/content'
import { Badge, type BadgeTone, Button, Segmented } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { Link } from 'react-router'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { invalidateStaffQueries, ReasonConfirmDialog, StaffPersonChip, useLastingDialog, useStaffI18n } from '../kit'
import { closeAccess, recordNotice, staffContentKeys } from './api'
import { GrantViewDialog } from './GrantViewDialog'
import { conversationLabel } from './place'
import '../kit/staffLists.css'

/**
 * The Record type demands a tone for every status, so a new status fails the type check until it
 * has one here.
 */
const GRANT_STATUS_TONES: Record<GrantStatus, BadgeTone> = {
  PENDING: 'warning',
  ACTIVE: 'success',
  EXPIRED: 'outline',
  CLOSED: 'outline',
  REJECTED: 'danger',
}

/** One request for access with its result and the viewer's actions. */
export const GrantCard = recordRow(function GrantCard({ g }: { g: ContentAccessGrant }) {
  const { t } = useStaffI18n()
  const { status, notice, reportId, legalReference, expiresAt } = g
  // Either part may be absent and is then dropped, so the separator appears only between two. With
  // neither, the line is left out.
  const basis = [
    reportId && t('content.grants.basis.report', { id: reportId }),
    legalReference && t('content.grants.basis.legal', { reference: legalReference }),
  ].filter(Boolean)
  return (
    <article className="staff-item">
      <header className="staff-item-head">
        <h3 className="qv-t-label">{conversationLabel(g.place, t)}</h3>
        <Badge tone={GRANT_STATUS_TONES[status]}>{t(`content.grants.status.${status}`)}</Badge>
        {notice && <Badge tone="outline">{t(`content.grants.notices.${notice}`)}</Badge>}
      </header>
      {g.participants.length > 0 && (
        <p className="qv-t-sm qv-c-2">{g.participants.map(({ username }) => `@${username}`).join(', ')}</p>
      )}
      <p className="qv-t-sm staff-item-text">{g.reason}</p>
      {basis.length > 0 && <p className="qv-t-caption qv-c-3">{basis.join(' · ')}</p>}
      <div className="staff-item-head">
        <StaffPersonChip user={g.requestedBy} sub={t('content.grants.requestedBy')} />
        <span className="qv-t-caption qv-c-3">
          <RelativeTime date={g.createdAt} />
          {/* Not for a grant that was ended early: it keeps its original end. */}
          {expiresAt && status !== 'CLOSED' && (
            <>
              {` · ${t('content.grants.expires')} `}
              <RelativeTime date={expiresAt} />
            </>
          )}
        </span>
      </div>
      <Actions grant={g} />
    </article>
  )
})

function Actions({ grant }: { grant: ContentAccessGrant }) {
  const { t } = useStaffI18n()
  // The content must disappear with the access, so this dialog is part of the card. The other dialogs outlive the card.
  const [isViewing, setIsViewing] = useState(false)
  // Opens the dialogs for closing and for the notice, which must survive when a refresh takes the
  // card or its buttons away.
  const openDialog = useLastingDialog()
  const { status, canView, activatedAt } = grant
  // Leaves out the footer when it would have no button, as for a rejected request that was never
  // activated. An expired grant that was once active keeps it, because its notice can still be
  // recorded.
  if (status !== 'PENDING' && !canView && !activatedAt) return null
  // The groups are independent: canView gives view and close, PENDING gives the link to the
  // approvals, and activatedAt gives the notice. An active grant can therefore show three buttons
  // at once.
  return (
    <div className="staff-item-foot">
      {canView && (
        <>
          <Button size="sm" icon="eye" onClick={() => setIsViewing(true)}>
            {t('content.grants.view')}
          </Button>
          <Button
            size="sm"
            variant="ghost"
            onClick={() => openDialog((close) => <GrantCloseDialog grant={grant} onClose={close} />)}
          >
            {t('content.grants.close')}
          </Button>
        </>
      )}
      {status === 'PENDING' && (
        <Link to="/staff/approvals" className="qv-btn qv-btn--secondary qv-btn--sm">
          {t('content.grants.openApprovals')}
        </Link>
      )}
      {activatedAt && (
        <Button
          size="sm"
          variant="secondary"
          onClick={() => openDialog((close) => <GrantNoticeDialog grant={grant} onClose={close} />)}
        >
          {t('content.grants.notice')}
        </Button>
      )}
      {isViewing && <GrantViewDialog grant={grant} onClose={() => setIsViewing(false)} />}
    </div>
  )
}

interface GrantDialogProps {
  grant: ContentAccessGrant
  onClose: () => void
}

/** These two changes need no fresh code, because they grant nothing. */
function useAfterChange() {
  // The calls here do not go through useStaffWrite, which takes its own refresh list, so each
  // dialog has to refresh the grants itself.
  const queryClient = useQueryClient()
  return () => invalidateStaffQueries(queryClient, staffContentKeys.grants)
}

function GrantCloseDialog({ grant, onClose }: GrantDialogProps) {
  const { t } = useStaffI18n()
  const refresh = useAfterChange()
  return (
    <ReasonConfirmDialog
      title={t('content.grants.closeTitle')}
      description={t('content.grants.closeDescription')}
      confirmLabel={t('content.grants.close')}
      reasonOptional
      onConfirm={async (note) => {
        // If this fails, the refresh is skipped and the error goes to the confirm dialog, whose
        // callback this is.
        await closeAccess(grant.id, note)
        refresh()
      }}
      onClose={onClose}
    />
  )
}

function GrantNoticeDialog({ grant, onClose }: GrantDialogProps) {
  const { t } = useStaffI18n()
  const refresh = useAfterChange()
  // Starts with the recorded notice, or with 'informed' if there is none. It is read once on
  // opening, so a later refresh of the grant does not overwrite the choice.
  const [notice, setNotice] = useState<GrantNotice>(grant.notice ?? 'informed')
  return (
    <ReasonConfirmDialog
      title={t('content.grants.noticeTitle')}
      description={t('content.grants.noticeDescription')}
      confirmLabel={t('actions.save')}
      reasonOptional
      reasonLabel={t('content.grants.noticeNote')}
      onConfirm={async (note) => {
        // The choice comes from the state here and the note from the confirm dialog; they are sent
        // together, so changing the selection alone saves nothing.
        await recordNotice(grant.id, notice, note)
        refresh()
      }}
      onClose={onClose}
    >
      <Segmented
        label={t('content.grants.noticeTitle')}
        value={notice}
        options={GRANT_NOTICES.map((value) => ({ value, label: t(`content.grants.notices.${value}`) }))}
        onValueChange={setNotice}
      />
    </ReasonConfirmDialog>
  )
}
