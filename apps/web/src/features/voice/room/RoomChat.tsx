import type { Channel, Snowflake } from '@kelva/contract/records'
import { Icon, IconButton } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { ShellAside } from '../../../shell/ShellAside'
import { ChatView } from '../../chat'

interface RoomChatProps {
  channel: Channel
  communityId: Snowflake
  open: boolean
  onOpenChange: (open: boolean) => void
}

/** The room's chat, beside the room. */
export function RoomChat({ channel, communityId, open, onOpenChange }: RoomChatProps) {
  const { t } = useTranslation('voice')
  const title = t('room.chatTitle')
  return (
    <ShellAside open={open} onOpenChange={onOpenChange} label={title} minInline="desktop" ownHeader>
      <ChatView
        key={`room-chat-${channel.id}`}
        channel={channel}
        communityId={communityId}
        variant="panel"
        label={title}
        header={
          <header className="qv-topbar room-chat-head">
            <Icon name="chat" size={18} />
            <h2 className="qv-truncate">{title}</h2>
            <IconButton icon="close" label={t('room.closeChat')} onClick={() => onOpenChange(false)} />
          </header>
        }
      />
    </ShellAside>
  )
}
