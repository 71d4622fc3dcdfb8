/*
 * Maps a chosen action to its dialog. Revealing the address, signing out and lifting a suspension
 * are handled here, the rest by imported dialogs. The dialogs here ask for a reason and run their
 * request through the shared write helper, naming the cached queries to refresh where the account
 * changes.
 */
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import { formatStaffNumber, ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { SuspendUserDialog } from '../suspensions/SuspendUserDialog'
import { useKnownSuspension } from '../suspensions/useKnownSuspension'
import { revealEmail, revokeSessions, suspendUser, touchedByUser, unsuspendUser } from './api'
import { BadgesDialog } from './BadgesDialog'
import { BirthDateDialog } from './BirthDateDialog'

export type UserAction = 'email' | 'signOut' | 'birthDate' | 'badges' | 'unsuspend' | 'suspend'

/**
 * The badge and birth date dialogs import this type from here, while this module imports them.
 * Because theirs are type-only imports, which vanish at run time, the modules do not depend on
 * each other in a circle.
 */
export interface UserDialogProps {
  detail: StaffUserDetail
  onClose: () => void
}

interface StaffUserActionDialogProps extends UserDialogProps {
  action: UserAction
  onEmail: (email: string) => void
}

/**
 * The rest object gathers detail and onClose, which the dialogs take unchanged. A new member of
 * UserAction needs its own case, as the function would otherwise return nothing for it.
 */
export function StaffUserActionDialog({ action, onEmail, ...dialog }: StaffUserActionDialogProps) {
  const { id, displayName } = dialog.detail.user
  switch (action) {
    case 'email':
      return <RevealEmailDialog {...dialog} onEmail={onEmail} />
    case 'signOut':
      return <SignOutDialog {...dialog} />
    case 'birthDate':
      return <BirthDateDialog {...dialog} />
    case 'badges':
      return <BadgesDialog {...dialog} />
    case 'unsuspend':
      return <UnsuspendDialog {...dialog} />
    case 'suspend':
      // This dialog receives its request as a function: the id is bound here, while the duration
      // and the reason come from the dialog.
      return (
        <SuspendUserDialog
          userId={id}
          name={displayName}
          suspend={(duration, reason) => suspendUser(id, duration, reason)}
          refresh={touchedByUser(id)}
          onClose={dialog.onClose}
        />
      )
  }
}

function RevealEmailDialog({ detail, onEmail, onClose }: UserDialogProps & { onEmail: (email: string) => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()

  // The address leaves through onEmail and no query is refreshed, since the account itself stays
  // as it was. If the write rejects, onEmail is not reached and the page goes on showing the
  // masked address.
  async function reveal(reason: string) {
    const { email } = await write(() => revealEmail(detail.user.id, reason), { done: null })
    onEmail(email)
  }

  return (
    <ReasonConfirmDialog
      title={t('users.revealTitle')}
      description={t('users.revealDescription')}
      confirmLabel={t('users.revealEmail')}
      reasonLabel={t('users.revealReason')}
      onConfirm={reveal}
      onClose={onClose}
    />
  )
}

function SignOutDialog({ detail: { user }, onClose }: UserDialogProps) {
  const { t, lang } = useStaffI18n()
  const write = useStaffWrite()
  return (
    <ReasonConfirmDialog
      title={t('users.signOutTitle', { name: user.displayName })}
      description={t('users.signOutDescription')}
      confirmLabel={t('users.signOut')}
      destructive
      onConfirm={(reason) =>
        write(() => revokeSessions(user.id, reason), {
          // The message is built from the answer, because the number of closed sessions is known
          // only afterwards.
          done: ({ revoked }) => t('users.signedOut', { value: formatStaffNumber(revoked, lang) }),
          refresh: touchedByUser(user.id),
        })
      }
      onClose={onClose}
    />
  )
}

function UnsuspendDialog({ detail, onClose }: UserDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const { id, displayName: name } = detail.user
  // Compares against the suspension in the shown detail; the callback words the message for one
  // that differs by now.
  const requireKnown = useKnownSuspension(id, detail, (suspension) => t('users.suspensionChanged', { suspension }))

  // The check must finish first, as a rejection here keeps the request from being sent. Confirming
  // once more after the message does send it.
  async function lift(reason: string) {
    await requireKnown()
    return unsuspendUser(id, reason)
  }

  return (
    <ReasonConfirmDialog
      title={t('users.unsuspendTitle', { name })}
      confirmLabel={t('users.unsuspend')}
      isOnce
      onConfirm={(reason) =>
        write(() => lift(reason), { done: t('users.unsuspended', { name }), refresh: touchedByUser(id) })
      }
      onClose={onClose}
    />
  )
}
