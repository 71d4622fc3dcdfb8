/*
 * Offers the viewer's actions for an account as buttons and opens the dialog of the pressed one. A
 * button appears when the panel is offered at all, the viewer's role has the permission and the
 * action fits the account. The last two conditions stand in a table, so a new action is a new row
 * there and a case in the dialog switch. The dialog is drawn beside the panel, not inside it.
 */
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import { hasStaffPermission, type StaffPermission } from '@kelva/contract/staff/roles'
import { Button } from '@kelva/ui'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { StaffPanel, useStaffI18n } from '../kit'
import { StaffUserActionDialog, type UserAction } from './StaffUserActionDialog'
import '../directory/directory.css'

interface OfferedAction {
  action: UserAction
  /** The key of the button's text. */
  text: string
  /**
   * Checked against the viewer's role, whereas "fits" looks at the account being viewed.
   */
  permission: StaffPermission
  isDanger?: boolean
  fits: (detail: StaffUserDetail, isEmailRevealed: boolean) => boolean
}

/**
 * The buttons appear in this order.
 */
const ACTIONS: readonly OfferedAction[] = [
  {
    action: 'email',
    text: 'users.revealEmail',
    permission: 'users.email',
    // Once revealed, the address stands in the account panel, and asking again would bring nothing
    // new.
    fits: (_, isEmailRevealed) => !isEmailRevealed,
  },
  { action: 'signOut', text: 'users.signOut', permission: 'users.sessions', fits: () => true },
  {
    action: 'birthDate',
    text: 'users.correctBirthDate',
    permission: 'users.birthdate',
    // A set date means that the correction has been used.
    fits: ({ birthDateCorrectedAt }) => !birthDateCorrectedAt,
  },
  { action: 'badges', text: 'users.editBadges', permission: 'users.badges', fits: () => true },
  {
    action: 'unsuspend',
    text: 'users.unsuspend',
    permission: 'users.suspend',
    // Together with the state check of "suspend" below, this keeps the two buttons from appearing
    // at once.
    fits: ({ state }) => state === 'suspended',
  },
  {
    action: 'suspend',
    text: 'users.suspend',
    permission: 'users.suspend',
    isDanger: true,
    // An account with a staff role gets no suspend button, whatever the viewer's own role is.
    fits: ({ state, staffRole }) => state === 'active' && !staffRole,
  },
]

interface UserActionsPanelProps {
  detail: StaffUserDetail
  isEmailRevealed: boolean
  onEmail: (email: string) => void
}

/** The viewer's actions for an account that is not their own. */
export function UserActionsPanel({ detail, isEmailRevealed, onEmail }: UserActionsPanelProps) {
  const { t } = useStaffI18n()
  const viewerId = useGatewayStore((state) => state.me?.id)
  const role = useGatewayStore((state) => state.me?.staffRole)
  // Holds the name of the action rather than anything of its button; null means that no dialog is
  // open.
  const [open, setOpen] = useState<UserAction | null>(null)
  // This staffRole belongs to the account, while "role" above is the viewer's. Mixing them up
  // would offer actions by the wrong person's rights.
  const { user, state, staffRole } = detail
  // An open dialog stays when a colleague's change removes its button; the server then decides.
  const isOffered = viewerId !== user.id && (state === 'active' || state === 'suspended')
  return (
    <>
      {isOffered && (
        <StaffPanel title={t('users.actions')}>
          <div className="staff-record-actions">
            {ACTIONS.filter(
              ({ permission, fits }) => hasStaffPermission(role, permission) && fits(detail, isEmailRevealed),
            ).map(({ action, text, isDanger }) => (
              <Button key={action} variant={isDanger ? 'danger' : 'secondary'} onClick={() => setOpen(action)}>
                {t(text)}
              </Button>
            ))}
          </div>
          {staffRole && <p className="qv-t-caption qv-c-3">{t('users.staffNote')}</p>}
        </StaffPanel>
      )}
      {open && <StaffUserActionDialog action={open} detail={detail} onEmail={onEmail} onClose={() => setOpen(null)} />}
    </>
  )
}
