import type { Snowflake } from '@kelva/contract/records'
import { Badge, Button, IconButton, Menu, type MenuEntry, type MenuItem, useTopbarContext } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { openModal } from '../../../core/frame/shellStores'
import { NotificationBell } from '../../../shell/NotificationBell'
import type { FullView } from './fullscreen'
import type { RoomLayout } from './roomLayout'

interface RoomActionsProps {
  channelId: Snowflake
  communityId: Snowflake
  /** The user is in the room. */
  here: boolean
  isRecorded: boolean
  isEncrypted: boolean
  canInvite: boolean
  /** The button for opening a film, or for joining a running one. */
  cinema?: ReactNode
  /** The menu for recording the room. */
  recording?: ReactNode
  fullView: FullView
  chat: { open: boolean; setOpen: (open: boolean) => void }
  layout: RoomLayout
  isTileFocused: boolean
  onLayout: (layout: RoomLayout) => void
  /** Absent for people who may not change the room. */
  onSettings?: () => void
}

/** The buttons above a room; where it is narrow, most of them are in one menu. */
export function RoomActions(props: RoomActionsProps) {
  const { t } = useTranslation('voice')
  const { t: recordingText } = useTranslation('recordings')
  const { compact } = useTopbarContext()
  const { here, isEncrypted, canInvite, fullView, chat, onSettings } = props
  const layouts = layoutEntries(props, t)
  const invite = () => openModal({ kind: 'invite', communityId: props.communityId, channelId: props.channelId })
  const view = {
    icon: fullView.active ? 'minimize' : 'fullscreen',
    label: t(fullView.active ? 'fullview.exit' : 'fullview.enter'),
  } as const

  const recorded = props.isRecorded && (
    <Badge tone="live" title={recordingText('badgeLabel')}>
      {recordingText('badge')}
    </Badge>
  )
  const chatButton = !fullView.active && (
    <IconButton icon="chat" label={t('room.chat')} active={chat.open} onClick={() => chat.setOpen(!chat.open)} />
  )

  if (compact) {
    const entries: MenuEntry[] = [
      canInvite && { id: 'invite', icon: 'invite', label: t('room.invite'), onSelect: invite },
      here && { id: 'fullview', ...view, onSelect: fullView.toggle },
      { id: 'layout', icon: 'grid', label: t('layout.label'), items: layouts },
      onSettings && { id: 'settings', icon: 'settings', label: t('room.settings'), onSelect: onSettings },
    ]
    return (
      <>
        {recorded}
        {props.cinema}
        {props.recording}
        {/* Outside of the room the page itself has a chat button, and the title needs the room. */}
        {here && chatButton}
        <Menu items={entries} align="end" label={t('layout.label')}>
          <IconButton icon="more" label={t('layout.label')} />
        </Menu>
      </>
    )
  }
  return (
    <>
      {recorded}
      {isEncrypted && (
        <Badge tone="success" icon="check">
          {t('room.e2ee')}
        </Badge>
      )}
      <span className="room-actions-gap" />
      {canInvite && (
        <Button size="sm" variant="secondary" icon="invite" onClick={invite}>
          {t('room.invite')}
        </Button>
      )}
      {props.cinema}
      {props.recording}
      {here && <IconButton {...view} active={fullView.active} onClick={fullView.toggle} />}
      {chatButton}
      <Menu items={layouts} align="end" label={t('layout.label')}>
        <IconButton icon="grid" label={t('layout.label')} className="is-active" />
      </Menu>
      {onSettings && <IconButton icon="settings" label={t('room.settings')} onClick={onSettings} />}
      <NotificationBell />
    </>
  )
}

function layoutEntries({ layout, isTileFocused, onLayout }: RoomActionsProps, t: (key: string) => string): MenuItem[] {
  const entry = (id: RoomLayout, icon: MenuItem['icon'], checked = layout === id): MenuItem => ({
    id,
    icon,
    label: t(`layout.${id}`),
    checked,
    onSelect: () => onLayout(id),
  })
  return [
    entry('grid', 'grid', layout === 'grid' && !isTileFocused),
    entry('sidebar', 'panel-right'),
    entry('filmstrip', 'list'),
  ]
}
