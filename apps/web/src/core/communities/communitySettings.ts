/** The sections of a community's settings, for the page that shows them and everything that leads there. */
import { type PermissionName, permissionMask } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { selectCommunityPermissions } from '../realtime/permissions'
import type { GatewayState } from '../realtime/store'

export const SETTINGS_NAV_GROUPS = ['community', 'moderation', 'apps', 'management', 'danger'] as const
export type SettingsNavGroupId = (typeof SETTINGS_NAV_GROUPS)[number]

interface SectionInfo {
  id: string
  group: SettingsNavGroupId
  /** Needs more than a column of text. */
  wide?: boolean
  /** Each of these rights opens it. A section without any is for the owner alone. */
  opensWith: readonly PermissionName[]
}

/** Rights over members, or to see what others do with them. */
const MEMBER_RIGHTS = [
  'MANAGE_COMMUNITY',
  'MANAGE_ROLES',
  'VIEW_AUDIT_LOG',
  'BAN_MEMBERS',
  'KICK_MEMBERS',
  'MODERATE_MEMBERS',
  'MANAGE_NICKNAMES',
] as const satisfies readonly PermissionName[]

/** In the order of the navigation; people who may not see the first section get the next one that they may. */
export const COMMUNITY_SETTINGS_SECTIONS = [
  { id: 'overview', group: 'community', opensWith: ['MANAGE_COMMUNITY'] },
  { id: 'profile', group: 'community', wide: true, opensWith: ['MANAGE_COMMUNITY'] },
  {
    id: 'members',
    group: 'community',
    wide: true,
    opensWith: MEMBER_RIGHTS,
  },
  { id: 'roles', group: 'community', wide: true, opensWith: ['MANAGE_ROLES'] },
  { id: 'permissions', group: 'community', wide: true, opensWith: ['MANAGE_ROLES'] },
  { id: 'channels', group: 'community', opensWith: ['MANAGE_CHANNELS'] },
  { id: 'emojis', group: 'community', wide: true, opensWith: ['MANAGE_EMOJIS'] },
  { id: 'events', group: 'community', opensWith: ['MANAGE_EVENTS'] },
  {
    id: 'moderation',
    group: 'moderation',
    wide: true,
    opensWith: ['MANAGE_MESSAGES', 'KICK_MEMBERS', 'BAN_MEMBERS', 'MODERATE_MEMBERS'],
  },
  { id: 'security', group: 'moderation', wide: true, opensWith: ['MANAGE_COMMUNITY'] },
  { id: 'audit-log', group: 'moderation', wide: true, opensWith: ['VIEW_AUDIT_LOG'] },
  { id: 'integrations', group: 'apps', opensWith: ['MANAGE_WEBHOOKS'] },
  { id: 'webhooks', group: 'apps', wide: true, opensWith: ['MANAGE_WEBHOOKS'] },
  { id: 'invites', group: 'management', wide: true, opensWith: ['MANAGE_COMMUNITY'] },
  { id: 'bans', group: 'management', opensWith: ['BAN_MEMBERS'] },
  { id: 'discover', group: 'management', opensWith: ['MANAGE_COMMUNITY'] },
  { id: 'advanced', group: 'management', opensWith: ['MANAGE_COMMUNITY'] },
  { id: 'delete', group: 'danger', opensWith: [] },
] as const satisfies readonly SectionInfo[]

export type CommunitySettingsSectionId = (typeof COMMUNITY_SETTINGS_SECTIONS)[number]['id']
export type CommunitySettingsSection = SectionInfo & { id: CommunitySettingsSectionId }

/** Rights for running a community: people who have one see the link to its settings. */
const ENTRY_PERMISSIONS = permissionMask(...MEMBER_RIGHTS, 'MANAGE_MESSAGES')

export function visibleCommunitySettingsSections(viewer: {
  perms: bigint
  isOwner: boolean
}): CommunitySettingsSection[] {
  const sections: readonly CommunitySettingsSection[] = COMMUNITY_SETTINGS_SECTIONS
  return sections.filter(({ opensWith }) => viewer.isOwner || (viewer.perms & permissionMask(...opensWith)) !== 0n)
}

/** Whether menus offer the settings to the user, as their roles or the previewed ones have it. */
export function offersCommunitySettings(state: GatewayState, communityId: Snowflake): boolean {
  const perms = selectCommunityPermissions(state, communityId)
  return (perms & ENTRY_PERMISSIONS) !== 0n && visibleCommunitySettingsSections({ perms, isOwner: false }).length > 0
}
