import type { ChannelType, Snowflake } from '@kelva/contract/records'
import { type IconName, ResponsivePopover, Topbar, type TopbarActionId } from '@kelva/ui'
import { type ReactElement, type ReactNode, useCallback } from 'react'
import { useShortcutsDialogStore } from '../../../core/frame/shellStores'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { NotificationBell } from '../../../shell/NotificationBell'
import { ChannelNotificationPopover } from '../../notifications'
import { FollowChannelButton } from '../follows/FollowChannelButton'
import { ChannelSearchBox } from '../search/ChannelSearchBox'
import { ThreadsPopover } from '../threads/ThreadsPopover'

/** How a host changes the usual header. */
export interface HeaderOverrides {
  title?: ReactNode
  description?: ReactNode
  className?: string
  /** Builds the actions around the control of the pinned messages. */
  actions?: (pins: ReactElement) => ReactNode
}

interface ChatHeaderProps {
  channelId: Snowflake
  communityId: Snowflake | undefined
  type: ChannelType
  icon: IconName
  title: string
  topic?: string | null
  overrides?: HeaderOverrides
  /** The member panel; absent where there is none. */
  members?: { open: boolean; setOpen: (open: boolean) => void }
  /** The pinned messages; absent where there are none. */
  pins?: {
    open: boolean
    setOpen: (open: boolean) => void
    list: ReactNode
    /** Opens the list, for hosts with actions of their own. */
    button: ReactElement
  }
}

/** The bar above a conversation. */
export function ChatHeader({
  channelId,
  communityId,
  type,
  icon,
  title,
  topic,
  overrides,
  members,
  pins,
}: ChatHeaderProps) {
  const { t } = useI18nNamespace('chat')
  const { t: bellText } = useI18nNamespace('notifications')
  const withPins = (control: ReactElement) => (
    <ResponsivePopover
      trigger={control}
      open={pins?.open}
      onOpenChange={pins?.setOpen}
      side="bottom"
      align="end"
      label={t('pins.title')}
      className="chat-pins-popover"
    >
      {pins?.list}
    </ResponsivePopover>
  )
  const openHelp = useCallback(() => useShortcutsDialogStore.getState().setOpen(true), [])

  const hasThreads = type === 'TEXT' || type === 'ANNOUNCEMENT'
  const follow = communityId && type === 'ANNOUNCEMENT' && (
    <FollowChannelButton channelId={channelId} channelName={title} />
  )

  function wrapAction(id: TopbarActionId, control: ReactElement, compact: boolean): ReactNode {
    switch (id) {
      case 'threads':
        if (!communityId || !hasThreads) return null
        return (
          <>
            {!compact && follow}
            <ThreadsPopover parentId={channelId} communityId={communityId} channelType={type} trigger={control} />
          </>
        )
      case 'notifications':
        return <ChannelNotificationPopover channelId={channelId} communityId={communityId} />
      case 'search':
        return communityId && <ChannelSearchBox communityId={communityId} />
      case 'pinned':
        return pins && withPins(control)
      case 'members':
        return (
          <>
            {/* The compact bar folds the other buttons into a menu, which has one entry for each. */}
            {compact && follow}
            {members && control}
          </>
        )
      case 'inbox':
        return <NotificationBell />
      default:
        return control
    }
  }

  return (
    <Topbar
      icon={icon}
      title={overrides?.title ?? title}
      description={overrides ? overrides.description : topic || undefined}
      className={overrides?.className}
      actions={pins && overrides?.actions?.(withPins(pins.button))}
      membersOn={members?.open ?? false}
      onToggleMembers={members?.setOpen}
      onHelp={openHelp}
      wrapAction={wrapAction}
      actionLabels={{ inbox: bellText('bell') }}
    />
  )
}
