import { type IconName, ResponsivePopover, Topbar, type TopbarActionId } from '@kelva/ui'
import { type ReactElement, type ReactNode, useCallback } from 'react'
import { useI18nNamespace } from '../../../core/i18n'
import { useGatewayStore } from '../../../core/realtime/store'
import type { ChannelType, Snowflake } from '../../../core/records'
import { useShortcutsDialogStore } from '../../../core/shellStores'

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
  pinsOpen: boolean
  onPinsOpenChange: (open: boolean) => void
  /** The list of pinned messages. */
  pins: ReactNode
  /** The button that opens it, for hosts with actions of their own. */
  pinsButton: ReactElement
}

/** The bar above a conversation. */
export function ChatHeader({
  icon,
  title,
  topic,
  overrides,
  members,
  pinsOpen,
  onPinsOpenChange,
  pins,
  pinsButton,
}: ChatHeaderProps) {
  const { t } = useI18nNamespace('chat')
  const hasNotifications = useGatewayStore((state) => state.unreadNotifications > 0)
  const withPins = (control: ReactElement) => (
    <ResponsivePopover
      trigger={control}
      open={pinsOpen}
      onOpenChange={onPinsOpenChange}
      side="bottom"
      align="end"
      label={t('pins.title')}
      className="chat-pins-popover"
    >
      {pins}
    </ResponsivePopover>
  )
  const openHelp = useCallback(() => useShortcutsDialogStore.getState().setOpen(true), [])

  function wrapAction(id: TopbarActionId, control: ReactElement): ReactNode {
    switch (id) {
      case 'pinned':
        return withPins(control)
      case 'members':
        return members ? control : null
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
      actions={overrides?.actions?.(withPins(pinsButton))}
      membersOn={members?.open ?? false}
      onToggleMembers={members?.setOpen}
      onHelp={openHelp}
      inboxDot={hasNotifications}
      wrapAction={wrapAction}
    />
  )
}
