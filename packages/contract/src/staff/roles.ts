/** Who works for the platform, and what each of them may do there. */

export const STAFF_ROLES = ['OWNER', 'ADMIN', 'MODERATOR', 'SUPPORT', 'ANALYST'] as const
/**
 * Derived from the array, so a role added there fails to compile until `rolePermissions` has a
 * list for it, and the request schemas that use the array accept it at once.
 */
export type StaffRole = (typeof STAFF_ROLES)[number]

/**
 * A permission added here goes to OWNER, who holds this very array, and to ADMIN, whose list is
 * filtered from it and lacks just `staff.manage`. The other three roles get it only when it is
 * written into their own lists.
 */
export const STAFF_PERMISSIONS = [
  'overview.view',
  'reports.view',
  'reports.manage',
  'feedback.view',
  'feedback.manage',
  'users.view',
  'users.email',
  'users.suspend',
  'users.sessions',
  'users.badges',
  'users.birthdate',
  'communities.view',
  'communities.moderate',
  'communities.suspend',
  'settings.view',
  'settings.manage',
  'approvals.decide',
  'audit.view',
  'staff.view',
  'staff.manage',
  'automod.manage',
  'announcements.send',
  'privacy.manage',
  'legal.holds',
  'system.view',
  'integrations.manage',
  'economy.view',
  'economy.manage',
  'economy.adjust',
  'market.manage',
  'arena.view',
  'arena.manage',
  'arena.moderate',
  'content.view',
  'content.remove',
  'content.private',
  'billing.view',
  'billing.refund',
] as const
export type StaffPermission = (typeof STAFF_PERMISSIONS)[number]

/** Each list in the order of all permissions. */
export const rolePermissions: Record<StaffRole, readonly StaffPermission[]> = {
  OWNER: STAFF_PERMISSIONS,
  ADMIN: STAFF_PERMISSIONS.filter((permission) => permission !== 'staff.manage'),
  MODERATOR: [
    'overview.view',
    'reports.view',
    'reports.manage',
    'feedback.view',
    'feedback.manage',
    'users.view',
    'users.email',
    'users.suspend',
    'users.sessions',
    'communities.view',
    'communities.moderate',
    'communities.suspend',
    'settings.view',
    'approvals.decide',
    'automod.manage',
    'arena.view',
    'arena.moderate',
    'content.view',
    'content.remove',
  ],
  SUPPORT: [
    'overview.view',
    'feedback.view',
    'feedback.manage',
    'users.view',
    'users.email',
    'users.sessions',
    'users.birthdate',
    'communities.view',
    'settings.view',
    'privacy.manage',
    'economy.view',
  ],
  ANALYST: ['overview.view', 'settings.view', 'economy.view', 'arena.view'],
}

/** Also for what comes from a newer server: a role that is not known here may do nothing. */
export function hasStaffPermission(role: string | null | undefined, permission: StaffPermission): boolean {
  // `Object.hasOwn` ignores inherited names: with `in`, a role called "constructor" would be found
  // on the prototype, and the `includes` call below would throw instead of answering false. Null
  // and undefined stop at the first test.
  if (!role || !Object.hasOwn(rolePermissions, role)) return false
  // The cast holds only because the check above has shown that the role is a key of the record.
  return rolePermissions[role as StaffRole].includes(permission)
}
