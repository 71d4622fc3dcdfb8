/** The sections of the console, in the order of the navigation. */

import { hasStaffPermission, type StaffPermission, type StaffRole } from '@kelva/contract/staff/roles'
import type { IconName } from '@kelva/ui/icons'

export const STAFF_SECTION_GROUPS = [
  'general',
  'moderation',
  'communities',
  'users',
  'support',
  'revenue',
  'economy',
  'arena',
  'platform',
  'team',
] as const
type StaffSectionGroup = (typeof STAFF_SECTION_GROUPS)[number]

export interface StaffSection {
  id: string
  group: StaffSectionGroup
  icon: IconName
  /** The first part of the path below `/staff`; empty for the overview. */
  path: string
  /** Null means that the whole team may open it. */
  permission: StaffPermission | null
}

const section = (
  id: string,
  group: StaffSectionGroup,
  icon: IconName,
  permission: StaffPermission | null,
  path = id,
): StaffSection => ({ id, group, icon, path, permission })

export const staffSections: readonly StaffSection[] = [
  section('overview', 'general', 'home', 'overview.view', ''),
  section('reports', 'moderation', 'report', 'reports.view'),
  section('automod', 'moderation', 'shield', 'automod.manage'),
  section('content', 'moderation', 'eye', 'content.view'),
  section('communities', 'communities', 'communities', 'communities.view'),
  section('showcase', 'communities', 'discover', 'communities.view'),
  section('cinema', 'communities', 'film', 'overview.view'),
  section('users', 'users', 'members', 'users.view'),
  section('privacy', 'users', 'lock', 'privacy.manage'),
  section('feedback', 'support', 'inbox', 'feedback.view'),
  section('contact', 'support', 'send', 'feedback.view'),
  section('payments', 'revenue', 'premium', 'billing.view'),
  section('economy', 'economy', 'sparkle', 'economy.view'),
  section('market', 'economy', 'gift', 'economy.view'),
  section('arena', 'arena', 'gamepad', 'arena.view'),
  section('settings', 'platform', 'settings', 'settings.view'),
  section('integrations', 'platform', 'link', 'integrations.manage'),
  section('emails', 'platform', 'file', 'settings.view'),
  section('announcements', 'platform', 'announcement', 'announcements.send'),
  section('health', 'platform', 'activity', 'system.view'),
  section('releases', 'platform', 'download', 'settings.view'),
  section('team', 'team', 'admin', 'staff.view'),
  section('approvals', 'team', 'check', null),
  section('audit', 'team', 'list', 'audit.view'),
]

export const mayOpen = (role: StaffRole | null | undefined, { permission }: StaffSection): boolean =>
  permission === null || hasStaffPermission(role, permission)

export const staffSectionsFor = (role: StaffRole | null | undefined): StaffSection[] =>
  staffSections.filter((one) => mayOpen(role, one))

/** The section of a path; the overview for unknown paths. */
export function sectionFromPath(path: string): string {
  const [word] = path.replace(/^\/staff\/?/, '').split('/')
  return staffSections.find((one) => one.path && one.path === word)?.id ?? 'overview'
}
