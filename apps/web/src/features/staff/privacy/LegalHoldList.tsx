/*
 * Lists legal holds in two groups, the active ones in full and the released ones folded away
 * below. One permission governs both placing a hold and releasing one; without it the list is
 * drawn without those controls. The answer of the query arrives already split into the groups, and
 * each has its own row component. The changes themselves are made by the dialog and button from
 * holdChanges, and this code decides only when they appear.
 */
import type { LegalHold } from '@kelva/contract/staff/privacy'
import { Badge, Button } from '@kelva/ui'
import { useState } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { ApprovalCard } from '../approvals/ApprovalCard'
import { MISSING, StaffData, StaffPersonChip, useStaffI18n, useStaffPermission } from '../kit'
import { useLegalHolds } from './api'
import { PlaceHoldDialog, ReleaseHoldButton } from './holdChanges'
import '../kit/staffLists.css'

export function LegalHoldList() {
  const { t } = useStaffI18n()
  // Handed to the active rows as mayRelease. Released rows do not need it, as they offer no
  // action.
  const mayHold = useStaffPermission('legal.holds')
  // The dialog is mounted only while this is true, so each opening starts with fresh state.
  const [isPlacing, setIsPlacing] = useState(false)
  // The groups are treated differently when empty: no active holds gives a line of text, no
  // released ones leaves out the whole fold.
  const query = useLegalHolds()
  return (
    <section className="staff-holds" aria-labelledby="staff-holds-title">
      <div className="staff-privacy-bar">
        <div className="staff-holds-heading">
          <h2 id="staff-holds-title" className="qv-t-h3">
            {t('privacy.holds')}
          </h2>
          <p className="qv-t-sm qv-c-3">{t('privacy.holdsHelp')}</p>
        </div>
        {mayHold && (
          <Button variant="secondary" icon="lock" onClick={() => setIsPlacing(true)}>
            {t('privacy.holdNew')}
          </Button>
        )}
      </div>
      <StaffData query={query} rows={2} avatars>
        {({ active, released }) => (
          <>
            {active.length === 0 && <p className="qv-t-sm qv-c-3">{t('privacy.holdsEmpty')}</p>}
            <ul className="staff-items">
              {active.map((hold) => (
                <ActiveHold key={hold.id} hold={hold} mayRelease={mayHold} />
              ))}
            </ul>
            {released.length > 0 && (
              <details>
                <summary className="qv-t-label">{t('privacy.released', { count: released.length })}</summary>
                <ul className="staff-items">
                  {released.map((hold) => (
                    <ReleasedHold key={hold.id} hold={hold} />
                  ))}
                </ul>
              </details>
            )}
          </>
        )}
      </StaffData>
      {isPlacing && <PlaceHoldDialog onClose={() => setIsPlacing(false)} />}
    </section>
  )
}

/**
 * A pending approval takes the place of the release button, so no release can be started from this
 * row while it is open. Its card does not depend on mayRelease.
 */
const ActiveHold = recordRow(function ActiveHold({ hold, mayRelease }: { hold: LegalHold; mayRelease: boolean }) {
  const { t } = useStaffI18n()
  // A set deletionScheduledAt adds a second badge about the paused purge; the date itself is not
  // shown. Without createdBy, MISSING stands for the name.
  const { id, user, reference, reason, createdBy, createdAt, deletionScheduledAt, pendingApproval } = hold
  return (
    <li className="staff-item">
      <div className="staff-item-head">
        <StaffPersonChip user={user} />
        <Badge tone="warning">{t('privacy.holdActive')}</Badge>
        {deletionScheduledAt && <Badge tone="danger">{t('privacy.purgePaused')}</Badge>}
      </div>
      <p className="qv-t-sm staff-item-text">{t('privacy.holdReference', { reference })}</p>
      <p className="qv-t-sm staff-item-text">{reason}</p>
      <span className="qv-t-caption qv-c-3">
        {`${t('privacy.holdBy', { name: createdBy?.displayName ?? MISSING })} · `}
        <RelativeTime date={createdAt} />
      </span>
      {mayRelease && !pendingApproval && <ReleaseHoldButton id={id} name={user.displayName} />}
      {pendingApproval && <ApprovalCard approval={pendingApproval} heading="h3" />}
    </li>
  )
}, 'li')

const ReleasedHold = recordRow(function ReleasedHold({ hold }: { hold: LegalHold }) {
  const { t } = useStaffI18n()
  // The two release values are checked separately: without releasedBy the name is MISSING, and
  // without releasedAt both the separator and the time are left out.
  const { user, reference, releasedBy, releasedAt } = hold
  return (
    <li className="staff-item">
      <StaffPersonChip user={user} sub={reference} />
      <span className="qv-t-caption qv-c-3">
        {t('privacy.releasedBy', { name: releasedBy?.displayName ?? MISSING })}
        {releasedAt && (
          <>
            {' · '}
            <RelativeTime date={releasedAt} />
          </>
        )}
      </span>
    </li>
  )
}, 'li')
