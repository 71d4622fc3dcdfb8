import { hasPermission, PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { cleanMenuEntries, type MenuEntry } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { NavigateFunction } from 'react-router'
import { offersCommunitySettings } from '../../core/communities/communitySettings'
import { folderDisplayName } from '../../core/communities/folders'
import { canShow, railTools } from '../../core/frame/shellModules'
import { openEventModal, openModal, openReport, type ShellModal } from '../../core/frame/shellStores'
import { copyText } from '../../core/host/clipboard'
import { anyUnread, markChannelsRead, readableChannelIds } from '../../core/messages/acks'
import { muteMenuItem, type NotificationTarget, notificationSettingsItem } from '../../core/notifications/mutes'
import { selectCommunityPermissions } from '../../core/realtime/permissions'
import type { GatewayState } from '../../core/realtime/store'
import { getPlatformConfig } from '../../core/server/platformConfig'

/** The entry that marks channels read; it can be chosen while one of them is unread. */
export function markReadItem(state: GatewayState, channelIds: readonly Snowflake[], t: TFunction): MenuEntry {
  return {
    id: 'read',
    icon: 'check',
    label: t('menu.markRead'),
    disabled: !anyUnread(state, channelIds),
    onSelect: () => void markChannelsRead(channelIds),
  }
}

/** For developers: the entry that copies an identifier. */
export function copyIdItem(state: GatewayState, id: Snowflake, t: TFunction): MenuEntry {
  async function copy() {
    const isCopied = await copyText(id)
    const detail = { tone: isCopied ? 'success' : 'error', title: t(isCopied ? 'menu.idCopied' : 'menu.idCopyFailed') }
    window.dispatchEvent(new CustomEvent('kelva:notif-toast', { detail }))
  }
  return (
    state.settings?.developerMode && {
      id: 'copy-id',
      icon: 'copy',
      label: t('menu.copyId'),
      onSelect: () => void copy(),
    }
  )
}

/** The entries that say how loud a target is. */
export function notificationItems(target: NotificationTarget, muteLabel: string, t: TFunction) {
  return {
    mute: muteMenuItem(target, muteLabel),
    settings: canShow('notification-settings') && notificationSettingsItem(target, t('menu.notifications')),
  }
}

/**
 * The menu of a community: `header` behind its own name, `context` on its entry in a list of communities. `t` translates
 * the `community` texts.
 */
export function communityMenuItems(
  state: GatewayState,
  communityId: Snowflake,
  t: TFunction,
  navigate: NavigateFunction,
  variant: 'header' | 'context',
): MenuEntry[] {
  const community = state.communities[communityId]
  if (!community) return []
  const rights = selectCommunityPermissions(state, communityId)
  const may = (...names: PermissionName[]) => names.some((name) => hasPermission(rights, PERMISSION_FLAGS[name]))
  const userId = state.me?.id
  const isOwner = userId === community.ownerId
  const open = (modal: ShellModal) => () => openModal(modal)

  const invite: MenuEntry = may('CREATE_INVITE') && {
    id: 'invite',
    icon: 'invite',
    label: t('menu.invite'),
    onSelect: open({ kind: 'invite', communityId }),
  }
  const settings: MenuEntry = offersCommunitySettings(state, communityId) && {
    id: 'settings',
    icon: 'settings',
    label: t('menu.settings'),
    onSelect: () =>
      void navigate(`/c/${communityId}/settings`, { state: { backTo: location.pathname + location.search } }),
  }
  const create: MenuEntry[] = [
    may('MANAGE_CHANNELS') && {
      id: 'ch',
      icon: 'plus',
      label: t('menu.createChannel'),
      onSelect: open({ kind: 'create-channel', communityId }),
    },
    may('MANAGE_CHANNELS') && {
      id: 'cat',
      icon: 'category',
      label: t('menu.createCategory'),
      onSelect: open({ kind: 'create-category', communityId }),
    },
    may('CREATE_EVENTS', 'MANAGE_EVENTS') &&
      !community.member.pending &&
      canShow('event-form') && {
        id: 'event',
        icon: 'calendar',
        label: t('menu.createEvent'),
        onSelect: () => openEventModal({ kind: 'create', communityId }),
      },
  ]
  const notifications = notificationItems({ kind: 'community', communityId }, t('menu.mute'), t)
  const privacy: MenuEntry = {
    id: 'privacy',
    icon: 'shield',
    label: t('menu.privacy'),
    onSelect: open({ kind: 'privacy', communityId }),
  }
  const nickname: MenuEntry = userId !== undefined &&
    may('CHANGE_NICKNAME', 'MANAGE_NICKNAMES') && {
      id: 'nick',
      icon: 'edit',
      label: t('menu.nickname'),
      onSelect: open({ kind: 'nickname', communityId, userId }),
    }
  const partings: MenuEntry[] = isOwner
    ? []
    : [
        '-',
        canShow('report') && {
          id: 'report',
          icon: 'report',
          label: t('menu.report'),
          onSelect: () => {
            const { id, name, iconUrl, iconArt } = community
            openReport({ kind: 'community', community: { id, name, iconUrl, iconArt } })
          },
        },
        {
          id: 'leave',
          icon: 'logout',
          label: t('menu.leave'),
          danger: true,
          onSelect: open({ kind: 'leave', communityId }),
        },
      ]

  if (variant === 'context') {
    return cleanMenuEntries([
      markReadItem(state, readableChannelIds(state, communityId), t),
      '-',
      invite,
      notifications.mute,
      notifications.settings,
      privacy,
      '-',
      settings,
      ...create,
      nickname,
      ...railFolderSubmenu(state, communityId, t),
      ...partings,
      '-',
      copyIdItem(state, communityId, t),
    ])
  }
  return cleanMenuEntries([
    {
      id: 'profile',
      icon: 'communities',
      label: t('menu.profile'),
      onSelect: () => void navigate(`/c/${communityId}`),
    },
    invite,
    settings,
    '-',
    ...create,
    may('RECORD_VOICE', 'MANAGE_CHANNELS') &&
      getPlatformConfig().features.recording && {
        id: 'recordings',
        icon: 'voice',
        label: t('menu.recordings'),
        onSelect: open({ kind: 'recordings', communityId }),
      },
    '-',
    notifications.settings,
    privacy,
    nickname,
    ...partings,
    '-',
    copyIdItem(state, communityId, t),
  ])
}

/** The entries that put a community into a folder of the rail, or take it out. */
export function railFolderSubmenu(state: GatewayState, communityId: Snowflake, t: TFunction): MenuEntry[] {
  const folders = state.railFolders.filter(({ communityIds }) => communityIds.some((id) => id in state.communities))
  const isInside = ({ communityIds }: { communityIds: readonly Snowflake[] }) => communityIds.includes(communityId)
  const others = folders.filter((folder) => !isInside(folder))
  return [
    '-',
    {
      id: 'folder-add',
      icon: 'category',
      label: t('rail.folder.addTo'),
      items: [
        ...others.map((folder) => ({
          id: `folder-${folder.id}`,
          label: folderDisplayName(state, folder),
          onSelect: railTools.run((tools) => tools.moveToFolder(communityId, folder.id)),
        })),
        others.length > 0 && '-',
        {
          id: 'folder-new',
          icon: 'plus',
          label: t('rail.folder.newFolder'),
          onSelect: railTools.run((tools) => tools.newFolderFor(communityId)),
        },
      ],
    },
    folders.some(isInside) && {
      id: 'folder-remove',
      icon: 'close',
      label: t('rail.folder.removeFrom'),
      onSelect: railTools.run((tools) => tools.removeFromFolder(communityId)),
    },
  ]
}
