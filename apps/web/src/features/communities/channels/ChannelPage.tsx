/*
 * Chooses the view for the channel in the address. ChannelPage looks the channel up in the store,
 * puts the age barrier before any view, and then branches on the channel's type. Chats go on to
 * ChatChannel, which reads the rest of the address to open a thread beside the chat or in its
 * place. An id that is not a stored channel goes to UnknownChannel, which tries it as a thread and
 * either redirects to the address under its parent or reports the channel as unavailable.
 */
import type { Channel, Snowflake } from '@kelva/contract/records'
import { isCompactBreakpoint } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useParams, useSearchParams } from 'react-router'
import { useAgeBarrier } from '../../../core/communities/ageRestriction'
import { parseMessagePath, parseThreadPath, threadPath } from '../../../core/communities/threadPath'
import { useRoomBreakpoint } from '../../../core/frame/layoutState'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { whenIdle } from '../../../core/host/idle'
import { useGatewayStore } from '../../../core/realtime/store'
import { ContentSkeleton } from '../../../core/routes/placeholders'
import { useCloseTo } from '../../../core/routes/useAddress'
import { ChatView, type ThreadMode, ThreadView, useThreadStore } from '../../chat'
import { VoiceRoomView } from '../../voice'
import { ChannelPlaceholder } from './ChannelPlaceholder'
import { ForumRoute } from './ForumRoute'
import { UnavailableChannel } from './UnavailableChannel'
import './channels.css'

/**
 * Loaded on first use, as most visits do not need it; 'auth' is the text namespace that the
 * component reads.
 */
const AgeRestrictedChannel = lazyComponent(
  () => import('./AgeRestrictedChannel').then((module) => module.AgeRestrictedChannel),
  ['auth'],
)

const CHAT_TYPES: readonly Channel['type'][] = ['TEXT', 'ANNOUNCEMENT']

/** Most channels are conversations: loading their view with the page saves a second rendering. */
export const loadUsualView = () => ChatView.load().catch(() => {})

/** One channel of a community, in the view of its kind. */
export function ChannelPage() {
  const { communityId: routeCommunityId = '', channelId = '', '*': rest = '' } = useParams()
  const channel = useGatewayStore((state) => state.channels[channelId])
  // Has to be called before the return for a missing channel, so that the hooks run in the same
  // order on every render.
  const barrier = useAgeBarrier(channelId)
  // The key gives each unknown id its own component, so an isGone left from one address cannot
  // carry over to the next.
  if (!channel) {
    return <UnknownChannel key={channelId} communityId={routeCommunityId} channelId={channelId} rest={rest} />
  }
  // The channel's own community wins over the one in the address, so links built from here are
  // right even if the address names another community.
  const communityId = channel.communityId ?? routeCommunityId
  // Stays ahead of the branches on type, so that forums, voice rooms and chats are all held back
  // by it.
  if (barrier) {
    return (
      <AgeRestrictedChannel
        channel={channel}
        communityId={communityId}
        barrier={barrier}
        placeholder={<ContentSkeleton />}
      />
    )
  }
  if (channel.type === 'FORUM') {
    // A path without a thread yields no object, and the defaults then turn both ids into null for
    // ForumRoute.
    const { threadId = null, messageId = null } = parseThreadPath(rest) ?? {}
    return <ForumRoute communityId={communityId} forum={channel} threadId={threadId} messageId={messageId} />
  }
  if (channel.type === 'VOICE' || channel.type === 'STAGE') {
    return (
      <VoiceRoomView key={channel.id} channel={channel} communityId={communityId} placeholder={<ContentSkeleton />} />
    )
  }
  if (!CHAT_TYPES.includes(channel.type)) return <ChannelPlaceholder channel={channel} communityId={communityId} />
  return <ChatChannel channel={channel} communityId={communityId} rest={rest} />
}

interface ChatChannelProps {
  channel: Channel
  communityId: Snowflake
  /** The rest of the address after the channel. */
  rest: string
}

function ChatChannel({ channel, communityId, rest }: ChatChannelProps) {
  const { t } = useTranslation('mobile')
  const closeTo = useCloseTo()
  const isCompact = isCompactBreakpoint(useRoomBreakpoint())
  const [query] = useSearchParams()
  const place = parseThreadPath(rest)
  // Builds the same thread for either mode and gives a falsy value when the address names no
  // thread, which leaves the chat without an aside.
  const threadIn = (mode: ThreadMode) =>
    place && (
      <ThreadView
        key={place.threadId}
        {...place}
        communityId={communityId}
        parent={channel}
        mode={mode}
        placeholder={mode === 'full' && <ContentSkeleton />}
      />
    )
  // So that a thread opens at once.
  useEffect(() => whenIdle(ThreadView.preload), [])
  // On a compact layout, or with ?view=full in the address, the thread takes the whole page
  // instead of the aside. This return comes after the hooks above, which must run in both cases.
  if (place && (isCompact || query.get('view') === 'full')) return threadIn('full')
  return (
    <ChatView
      key={channel.id}
      channel={channel}
      communityId={communityId}
      jumpTo={parseMessagePath(rest) ?? undefined}
      aside={threadIn('panel')}
      asideLabel={t('chat.thread')}
      asideMinInline="desktop"
      asideOwnHeader
      isAsideInAddress
      onAsideClose={() => closeTo(`/c/${communityId}/${channel.id}`)}
      placeholder={<ContentSkeleton />}
    />
  )
}

/** An unknown identifier may be a thread, whose page is under its parent. */
function UnknownChannel({ communityId, channelId, rest }: Record<'communityId' | 'channelId' | 'rest', string>) {
  const navigate = useNavigate()
  // False also means that the search is still running, so the skeleton is shown until the answer
  // is known.
  const [isGone, setIsGone] = useState(false)
  const messageId = parseMessagePath(rest)
  useEffect(() => {
    // The cleanup sets this to false, so an answer that arrives after the address has changed or
    // the page has closed neither navigates nor sets state.
    let isCurrent = true
    const resolve = async () => {
      // Only ids of 1 to 20 digits are looked up; one such as "abc" becomes null without a request
      // and is treated as gone.
      const thread = /^\d{1,20}$/.test(channelId) ? await useThreadStore.getState().ensure(channelId) : null
      if (!isCurrent) return
      if (!thread?.parentId) {
        // If the user is being led to another page already, this one stays unchanged until that one is shown.
        setIsGone(window.location.pathname.split('/').includes(channelId))
        return
      }
      const home = thread.communityId ?? communityId
      // Replaces the history entry, because otherwise Back would return to the unknown id and
      // redirect here again. The message id is carried along so that the link still leads to its
      // message.
      navigate(threadPath(home, thread.parentId, thread.id, { messageId }), { replace: true })
    }
    void resolve()
    return () => {
      isCurrent = false
    }
  }, [channelId, communityId, messageId, navigate])
  return isGone ? <UnavailableChannel communityId={communityId} /> : <ContentSkeleton />
}
