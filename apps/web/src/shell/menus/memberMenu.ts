import { canModerate, hasPermission, PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { Member, Snowflake } from '@kelva/contract/records'
import type { MenuEntry } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { openModerationHistory } from '../../core/communities/moderationLinks'
import { canShow } from '../../core/frame/shellModules'
import { openModal, openReport, toggleProfilePopover } from '../../core/frame/shellStores'
import { selectCommunityPermissions, selfOutranksMember } from '../../core/realtime/permissions'
import type { GatewayState } from '../../core/realtime/store'
import { hasPage } from '../../core/routes/pages'
import { assignableRoles, type ToggleMemberRole } from './memberRoles'

/**
 * What the signed-in user may do with a member of a community. `t` translates the `community` texts, `anchor` finds the
 * element beside which the profile card opens. Needless separators are left for the menu to remove.
 */
export function memberMenuItems(
  state: GatewayState,
  communityId: Snowflake,
  member: Member,
  t: TFunction,
  toggleRole: ToggleMemberRole,
  anchor: () => Element | null = () => null,
): MenuEntry[] {
  const userId = member.user.id
  const rights = selectCommunityPermissions(state, communityId)
  const may = (name: PermissionName) => hasPermission(rights, PERMISSION_FLAGS[name])
  const isSelf = userId === state.me?.id
  const outranks = !isSelf && selfOutranksMember(state, communityId, { userId, roleIds: member.roleIds })
  const isTimedOut = member.timeoutUntil !== null && Date.parse(member.timeoutUntil) > Date.now()
  const open = (kind: 'nickname' | 'timeout' | 'kick' | 'ban') => () => openModal({ kind, communityId, userId })

  return [
    canShow('profile') && {
      id: 'profile',
      icon: 'profile',
      label: t('member.profile'),
      onSelect: () => toggleProfilePopover(userId, anchor(), communityId),
    },
    may('MANAGE_ROLES') && rolesItem(state, communityId, member, t, toggleRole),
    (isSelf ? may('CHANGE_NICKNAME') || may('MANAGE_NICKNAMES') : outranks && may('MANAGE_NICKNAMES')) && {
      id: 'nick',
      icon: 'edit',
      label: t(isSelf ? 'member.nicknameSelf' : 'member.nickname'),
      onSelect: open('nickname'),
    },
    outranks && (may('MODERATE_MEMBERS') || may('KICK_MEMBERS') || may('BAN_MEMBERS')) && '-',
    outranks &&
      may('MODERATE_MEMBERS') && {
        id: 'timeout',
        icon: 'clock',
        label: t(isTimedOut ? 'member.timeoutEdit' : 'member.timeout'),
        danger: true,
        onSelect: open('timeout'),
      },
    outranks &&
      may('KICK_MEMBERS') && {
        id: 'kick',
        icon: 'leave-call',
        label: t('member.kick'),
        danger: true,
        onSelect: open('kick'),
      },
    outranks &&
      may('BAN_MEMBERS') && {
        id: 'ban',
        icon: 'block',
        label: t('member.ban'),
        danger: true,
        onSelect: open('ban'),
      },
    !isSelf && '-',
    !isSelf &&
      canModerate(rights) &&
      hasPage('/c/0/settings/moderation') && {
        id: 'mod-history',
        icon: 'shield',
        label: t('member.modHistory'),
        onSelect: () => openModerationHistory(communityId, userId),
      },
    !isSelf &&
      canShow('report') && {
        id: 'report',
        icon: 'report',
        label: t('member.report'),
        onSelect: () => openReport({ kind: 'user', user: { ...member.user, ...state.users[userId] }, communityId }),
      },
  ]
}

/** Every role below the user's own rank, ticked when the member has it. */
function rolesItem(
  state: GatewayState,
  communityId: Snowflake,
  member: Member,
  t: TFunction,
  toggleRole: ToggleMemberRole,
): MenuEntry {
  const roles = assignableRoles(state, communityId)
  if (roles.length === 0) return null
  return {
    id: 'roles',
    icon: 'roles',
    label: t('member.roles'),
    items: roles.map(({ id, name }) => {
      const hasRole = member.roleIds.includes(id)
      return { id, label: name, checked: hasRole, onSelect: () => void toggleRole(member, id, !hasRole) }
    }),
  }
}
