import type { Salon } from '@kelva/contract/cinema'
import { Icon, IconButton } from '@kelva/ui'
import { useEffect, useMemo } from 'react'
import { lookAtChannel } from '../../../core/notifications/attention'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { ChatView, type ChatViewProps, MediaStampContext } from '../../chat'
import type { SalonPlayer } from '../players/useSalonPlayer'
import { ShowingPoll } from '../seats/ShowingPoll'
import { WatchedFilmCard } from '../watched/WatchedFilmCard'
import { useFilmStamp } from './useFilmStamp'

interface SalonChatProps {
  salon: Salon
  title: string
  salonPlayer: SalonPlayer
  /** Absent where the chat is a part of the page. */
  onClose?: () => void
}

/** The conversation that the salon belongs to, shown beside its film. */
export function SalonChat({ salon, title, salonPlayer, onClose }: SalonChatProps) {
  const { t } = useI18nNamespace('cinema')
  const stamp = useFilmStamp(salonPlayer)
  const channel = useSalonChannel(salon, title)
  // Messages in view need no sound.
  useEffect(() => lookAtChannel(salon.channelId), [salon.channelId])
  const recipients = useGatewayStore((state) => state.privateChannels[salon.channelId]?.recipients)
  if (!channel) return null
  const isShowing = salon.type === 'community'
  const chatTitle = t(isShowing ? 'showing.chatTitle' : 'chat.title')

  return (
    <MediaStampContext value={stamp}>
      <ChatView
        key={channel.id}
        channel={channel}
        communityId={salon.communityId ?? undefined}
        recipients={recipients}
        variant="panel"
        // In direct conversations the greeting would repeat the names from the salon's title.
        welcome={salon.communityId ? undefined : ''}
        label={chatTitle}
        composerPlaceholder={t(isShowing ? 'showing.chatPlaceholder' : 'chat.placeholder')}
        banner={<Banner salon={salon} />}
        header={
          onClose ? (
            <header className="qv-topbar cin-chat-head">
              <Icon name="chat" size={18} />
              <h2 className="qv-truncate">{chatTitle}</h2>
              <IconButton icon="close" label={t('chat.close')} onClick={onClose} />
            </header>
          ) : (
            // Its tab shows the same title, and the messages need the room.
            <h2 className="qv-sr">{chatTitle}</h2>
          )
        }
      />
    </MediaStampContext>
  )
}

function Banner({ salon }: { salon: Salon }) {
  const { id, type, communityId, channelId, pollMessageId } = salon
  if (type === 'community') return <ShowingPoll salonId={id} channelId={channelId} pollMessageId={pollMessageId} />
  return communityId ? null : <WatchedFilmCard channelId={channelId} />
}

/** The channel, with the changes that the chat needs during the film; null when it is not known. */
function useSalonChannel({ channelId, slowModeSec }: Salon, title: string): ChatViewProps['channel'] | null {
  const conversation = useGatewayStore((state) => state.privateChannels[channelId])
  const channel = useGatewayStore((state) => state.channels[channelId])
  return useMemo(() => {
    if (conversation) return { id: channelId, type: conversation.type, name: title, topic: '', rateLimitPerUser: 0 }
    if (!channel) return null
    return {
      id: channelId,
      type: channel.type,
      name: channel.name || title,
      topic: channel.topic ?? '',
      rateLimitPerUser: Math.max(channel.rateLimitPerUser ?? 0, slowModeSec),
    }
  }, [conversation, channel, channelId, slowModeSec, title])
}
