/** Who belongs to the platform's team, and what it takes to change that. */
import { UserFlags } from '@kelva/contract/permissions'
import { isRoleGuarded, type StaffTeam } from '@kelva/contract/staff/governance'
import { STAFF_ROLES, type StaffRole } from '@kelva/contract/staff/roles'
import type { Platform } from '../platform'
import { conflict } from '../refusals'
import type { Account } from '../state'

const team = (platform: Platform) => [...platform.world.accounts.values()].filter(({ user }) => user.staffRole)
const rank = ({ user }: Account) => STAFF_ROLES.indexOf(user.staffRole!)

export function teamView(platform: Platform, viewer: Account): StaffTeam {
  const { staff, world } = platform
  return {
    members: team(platform)
      .sort((a, b) => rank(a) - rank(b))
      .map(({ user, backupCodes }) => ({
        user: staff.person(user.id)!,
        role: user.staffRole!,
        mfaEnabled: backupCodes !== null,
        lastActiveAt: staff.lastActiveAt(user.id),
      })),
    pending: [...world.staff.approvals.values()]
      .filter(({ action, status }) => action === 'STAFF_ROLE_SET' && status === 'PENDING')
      .map((approval) => staff.approvalView(approval, viewer)),
  }
}

/** Gives somebody a role, or removes them from the team with null. The highest roles need a second person. */
export function changeRole(
  platform: Platform,
  actor: Account,
  person: Account,
  role: StaffRole | null,
  reason: string,
) {
  const { user } = person
  if (person === actor) throw conflict('Kendi rolünü değiştiremezsin.')
  const before = user.staffRole ?? null
  if (before === role) throw conflict('Bu kişinin rolü zaten bu.')
  const target = { type: 'USER', id: user.id, label: user.displayName } as const

  const carryOut = () => {
    const old = user.staffRole ?? null
    // The person's role has changed since, so the old request must not bring them back with a higher one.
    if (old !== before) throw conflict('Bu kişinin rolü bu arada değişti.')
    const isLastOwner = old === 'OWNER' && team(platform).filter((one) => one.user.staffRole === 'OWNER').length === 1
    if (isLastOwner) throw conflict('Ekipte en az bir kurucu kalmalı.')
    user.staffRole = role
    user.flags = role ? (user.flags ?? 0) | UserFlags.STAFF : (user.flags ?? 0) & ~UserFlags.STAFF
    platform.staff.log(actor, 'STAFF_ROLE_SET', target, { reason, old, new: role })
    platform.userChanged(person)
  }
  if (isRoleGuarded(before, role)) {
    return platform.staff.hold(actor, { action: 'STAFF_ROLE_SET', target, payload: { role }, reason, carryOut })
  }
  carryOut()
  return {}
}
