/*
 * Shows the conversations to continue as cards, each with its partner or channel, its last message
 * and its unread count. The entries come from the server with the home data, while the realtime
 * store can only clear a count. A click leads to the conversation.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import type { HomeConversation } from '@kelva/contract/home'
import { ConversationCard } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { summaryToCommunityView } from '../../core/communities/communities'
import { usePreviewText } from '../../core/people/usePreviewText'
import { useGatewayStore } from '../../core/realtime/store'
import { selectChannelUnread } from '../../core/realtime/views'
import { useNow } from '../../core/texts/format'
import { useLanguage } from '../../core/texts/i18n'
import { recordRow } from '../../shell/parts/recordRow'
import { conversationRoute, formatConversationTime } from './conversationPlace'
import { HomeLink } from './HomeLink'
import { HomeSection } from './HomeSection'
import { useHomePerson } from './useHomePerson'

/** Conversations to continue. */
export function HomeConversations({ list }: { list: readonly HomeConversation[] }) {
  const { t } = useTranslation('home')
  const now = useNow(MINUTE_MS)
  return (
    <HomeSection title={t('conversations.title')} action={<HomeLink to="/inbox">{t('conversations.inbox')}</HomeLink>}>
      <div className="home-grid home-grid--2">
        {list.map((entry) => (
          <Conversation key={entry.channel.id} entry={entry} now={now} />
        ))}
      </div>
    </HomeSection>
  )
}

const Conversation = recordRow(function Conversation({ entry, now }: { entry: HomeConversation; now: number }) {
  const { kind, channel, community, recipients, title, lastMessage } = entry
  const navigate = useNavigate()
  const language = useLanguage()
  // Both people are looked up for every kind, since hooks may not depend on it. A group with one
  // known recipient shows that person twice.
  const first = useHomePerson(recipients[0])
  const second = useHomePerson(recipients[1] ?? recipients[0])
  const unread = useUnreadCount(entry)
  // Whatever is neither `dm` nor `group_dm` is drawn as a channel of a community.
  const isDirect = kind === 'dm'
  const isGroup = kind === 'group_dm'
  return (
    <ConversationCard
      name={title}
      {...(isDirect && { person: first })}
      {...(isGroup && { group: [first, second] })}
      {...(!isDirect &&
        !isGroup && { community: community && summaryToCommunityView(community), channel: channel.name })}
      text={<LastMessage entry={entry} />}
      time={lastMessage ? formatConversationTime(Date.parse(lastMessage.createdAt), now, language) : ''}
      unread={unread}
      onOpen={() => navigate(conversationRoute(entry))}
    />
  )
})

/** The server's count, until the conversation has been read here or on another device. */
function useUnreadCount({ channel: { id }, unreadCount }: HomeConversation): number {
  // The store is believed only for a channel that it holds. An entry with `unreadCount` 4 shows 4
  // until the store calls the channel read, then 0; the store's own number is not used.
  const isRead = useGatewayStore(
    (state) => (id in state.channels || id in state.privateChannels) && !selectChannelUnread(state, id).unread,
  )
  return isRead ? 0 : unreadCount
}

function LastMessage({ entry: { kind, community, lastMessage } }: { entry: HomeConversation }) {
  const { t } = useTranslation('home')
  // This hook has to run before the early returns, hence the empty text for a missing message. A
  // message whose preview is empty is described as an attachment.
  const text = usePreviewText(lastMessage?.text ?? '', community?.id) || t('conversations.attachment')
  if (!lastMessage) return <span className="qv-c-3">{t('conversations.noPreview')}</span>
  // The card already names the other person, so only other kinds put the author before the text.
  if (kind === 'dm') return text
  return (
    <>
      <b>{lastMessage.authorName}</b>: {text}
    </>
  )
}
