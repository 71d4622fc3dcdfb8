import { useParams } from 'react-router'
import { ContentSkeleton } from '../../../core/placeholders'
import { useGatewayStore } from '../../../core/realtime/store'
import type { Channel } from '../../../core/records'
import { ChatView } from '../../chat'
import { ChannelPlaceholder } from './ChannelPlaceholder'
import { parseMessagePath } from './threadPath'
import { UnavailableChannel } from './UnavailableChannel'
import './channels.css'

const CHAT_TYPES: readonly Channel['type'][] = ['TEXT', 'ANNOUNCEMENT']

/** One channel of a community, in the view of its kind. */
export function ChannelPage() {
  const { communityId: routeCommunityId = '', channelId = '', '*': rest = '' } = useParams()
  const channel = useGatewayStore((state) => state.channels[channelId])
  if (!channel) return <UnavailableChannel communityId={routeCommunityId} />

  const communityId = channel.communityId ?? routeCommunityId
  if (!CHAT_TYPES.includes(channel.type)) return <ChannelPlaceholder channel={channel} communityId={communityId} />
  return (
    <ChatView
      key={channel.id}
      channel={channel}
      communityId={communityId}
      jumpTo={parseMessagePath(rest) ?? undefined}
      placeholder={<ContentSkeleton />}
    />
  )
}
