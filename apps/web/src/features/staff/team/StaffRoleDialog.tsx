/*
 * Collects a role and a reason, plus a username for somebody new, and sends them through
 * changeTeamRole or addToTeam. Whether there is a member decides between the two, and with it the
 * title, the username field, the option to remove and the condition for confirming. The choice is
 * kept as a radio value, from which the role and the need for approval are derived at each render.
 */
import { isRoleGuarded, type StaffMember } from '@kelva/contract/staff/governance'
import { STAFF_ROLES, type StaffRole } from '@kelva/contract/staff/roles'
import { Input, RadioGroup } from '@kelva/ui'
import { useState } from 'react'
import { ReasonConfirmDialog, staffQueryKeys, useStaffI18n, useStaffWrite } from '../kit'
import { addToTeam, changeTeamRole } from './api'

/**
 * Compared with the trimmed name, so outer spaces do not help: " e" is too short.
 */
const USERNAME_MIN = 2
const USERNAME_MAX = 32
/** The option for no role. */
const NONE = 'NONE'

interface StaffRoleDialogProps {
  /** The person whose role changes; null for a new member. */
  member: StaffMember | null
  onClose: () => void
}

/** Gives a person a role, changes it or removes it. */
export function StaffRoleDialog({ member, onClose }: StaffRoleDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const [typed, setTyped] = useState('')
  // The member's role is read at the first render only, so the dialog must be mounted anew for
  // another person.
  const [choice, setChoice] = useState<StaffRole | typeof NONE>(member?.role ?? 'SUPPORT')
  const username = typed.trim()
  // The radio group has a value of its own for no role, whereas the request needs null.
  const role = choice === NONE ? null : choice
  // Both roles count, since leaving a high role needs approval as well: ADMIN to MODERATOR does,
  // MODERATOR to SUPPORT does not.
  const needsApproval = isRoleGuarded(role, member?.role ?? null)

  const send = (reason: string) => {
    if (member) return changeTeamRole(member.user.id, { role, reason })
    // The role cannot be null here, because NONE is offered only if there is a member.
    return addToTeam({ username, role: role!, reason })
  }
  const options = STAFF_ROLES.map((value) => ({
    value: value as StaffRole | typeof NONE,
    label: t(`roles.${value}.label`),
    description: t(`roles.${value}.description`),
  }))
  if (member) options.push({ value: NONE, label: t('team.remove'), description: t('team.removeHelp') })

  return (
    <ReasonConfirmDialog
      title={member ? t('team.changeTitle', { name: member.user.displayName }) : t('team.addTitle')}
      description={needsApproval ? t('team.needsApproval') : undefined}
      confirmLabel={t(needsApproval ? 'approvals.submit' : 'actions.save')}
      destructive={role === null}
      canConfirm={member ? choice !== member.role : username.length >= USERNAME_MIN}
      onConfirm={(reason) => write(() => send(reason), { refresh: [staffQueryKeys.team] })}
      onClose={onClose}
    >
      {!member && (
        <Input
          label={t('team.username')}
          placeholder={t('team.usernameExample')}
          value={typed}
          maxLength={USERNAME_MAX}
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          autoFocus
          required
          onChange={(event) => setTyped(event.target.value)}
        />
      )}
      <RadioGroup label={t('team.role')} value={choice} options={options} onValueChange={setChoice} />
    </ReasonConfirmDialog>
  )
}
