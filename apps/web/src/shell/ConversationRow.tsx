import type { DmChannel, User } from '@kelva/contract/records'
import { toCode } from '@kelva/shared/folding'
import {
  Avatar,
  ContextMenu,
  Count,
  cleanMenuEntries,
  Icon,
  IconButton,
  joinClassNames,
  type MenuEntry,
  PresenceLabel,
  useUiText,
} from '@kelva/ui'
import { activityText } from '@kelva/ui/activity'
import { capCount } from '@kelva/ui/counts'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { canShow } from '../core/frame/shellModules'
import { ackMessage } from '../core/messages/acks'
import { muteMenuItem, notificationSettingsItem } from '../core/notifications/mutes'
import { dmDisplayName, freshUser } from '../core/people/conversations'
import { usePerson } from '../core/people/usePerson'
import { useMutedUsersStore } from '../core/realtime/mutedUsers'
import { useGatewayStore } from '../core/realtime/store'
import { selectChannelUnread, selectIsMuted } from '../core/realtime/views'
import { useI18nNamespace } from '../core/texts/i18n'
import { useUserMenu } from './menus/useUserMenu'
import { GroupDmIcon } from './parts/GroupDmIcon'

interface ConversationRowProps {
  dm: DmChannel
  /** The address of the open page. */
  path: string
  onClose: (dm: DmChannel) => void
}

/** One conversation of the sidebar. */
export function ConversationRow({ dm, path, onClose }: ConversationRowProps) {
  const { t } = useI18nNamespace('social')
  const { t: shellText } = useTranslation('shell')
  const uiText = useUiText()
  const userMenu = useUserMenu()

  const isGroup = dm.type === 'GROUP_DM'
  const partner = useGatewayStore((state) => {
    const recipient = isGroup ? undefined : dm.recipients[0]
    return recipient && freshUser(state.users, recipient)
  })
  const person = usePerson(partner)
  const name = useGatewayStore((state) => dmDisplayName(dm, state.users, t('dm.unnamed')))
  const { unread, mentions } = useGatewayStore((state) => selectChannelUnread(state, dm.id))
  const isCalling = useGatewayStore((state) => dm.id in state.calls)
  // People muted on this device may write; the row just does not ask for attention.
  const isMuted = useGatewayStore((state) => selectIsMuted(state, dm.id))
  const isQuiet = useMutedUsersStore(({ ids }) => partner !== undefined && ids.includes(partner.id))

  const href = `/messages/${dm.id}`
  const isSelected = path === href || path.startsWith(`${href}/`) || (partner !== undefined && isProfile(path, partner))
  const asksAttention = unread && !isQuiet && !isMuted

  const secondLine = () => {
    if (isGroup) return shellText('nav.groupMembers', { count: dm.recipients.length + 1 })
    if (person.status === 'offline') return shellText('nav.offline')
    return person.activity ? activityText(uiText, person.activity) : `@${partner?.username ?? ''}`
  }
  const spokenName = () => {
    if (!isQuiet && mentions > 0) return t('dm.rowUnreadMentions', { name, count: mentions })
    return asksAttention ? t('dm.rowUnread', { name }) : name
  }
  const menu = (): MenuEntry[] => {
    const { lastMessageId } = dm
    const target = { kind: 'channel', channelId: dm.id, communityId: null } as const
    return cleanMenuEntries([
      lastMessageId !== null && {
        id: 'read',
        icon: 'check',
        label: t('dm.markRead'),
        onSelect: () => void ackMessage(dm.id, lastMessageId, true),
      },
      ...(isGroup
        ? [
            muteMenuItem(target, t('group.mute')),
            canShow('notification-settings') && notificationSettingsItem(target, t('group.notifications')),
          ]
        : []),
      '-',
      ...(partner ? userMenu(partner.id, { user: partner }) : []),
      '-',
      isGroup
        ? { id: 'leave', icon: 'logout', label: t('group.leave'), danger: true, onSelect: () => onClose(dm) }
        : { id: 'close', icon: 'close', label: t('dm.close'), onSelect: () => onClose(dm) },
    ])
  }

  return (
    <ContextMenu items={menu} label={t('dm.rowMenu', { name })}>
      <li
        className={joinClassNames(
          'shell-dm',
          isSelected && 'is-active',
          asksAttention && 'is-unread',
          (isQuiet || isMuted) && 'is-quiet',
        )}
      >
        <Link
          to={href}
          className="shell-dm-link"
          aria-current={isSelected ? 'page' : undefined}
          aria-label={isCalling ? `${spokenName()}, ${shellText('nav.callOngoing')}` : spokenName()}
        >
          {isGroup ? <GroupDmIcon dm={dm} /> : <Avatar person={person} size={32} status={person.status} decorative />}
          <span className="shell-dm-text">
            <span className="shell-dm-name qv-truncate">{name}</span>
            <span className="qv-t-caption qv-c-3 qv-truncate">
              {!isGroup && person.status !== 'offline' && <PresenceLabel status={person.status} />}
              {secondLine()}
            </span>
          </span>
          {isCalling && <Icon name="phone" size={14} />}
          {mentions > 0 && !isQuiet && <Count>{capCount(mentions)}</Count>}
        </Link>
        <IconButton
          size="sm"
          icon="close"
          iconSize={14}
          className="shell-dm-close"
          label={isGroup ? t('group.leaveNamed', { name }) : t('dm.closeNamed', { name })}
          onClick={() => onClose(dm)}
        />
      </li>
    </ContextMenu>
  )
}

/** Whether the page is the person's profile, however the address writes the name. */
function isProfile(path: string, { username }: User): boolean {
  const [, area, name = ''] = path.split('/')
  if (area !== 'u') return false
  try {
    return toCode(decodeURIComponent(name)) === username
  } catch {
    return false
  }
}
