/*
 * Draws a card for each featured channel, with its latest message and a label for unread news. The
 * home data supplies the message and the counts, while the live gateway store supplies
 * permissions, the restricted flag and the id of the last message. The card combines both to
 * choose the text for a channel without a preview and to decide whether a newcomer sees a label at
 * all.
 */
import type { CommunityHome } from '@kelva/contract/communities'
import { MINUTE_MS } from '@kelva/contract/durations'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { snowflakeTime } from '@kelva/contract/snowflake'
import { Avatar, Button, Icon } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate } from 'react-router'
import { channelIcon } from '../../../../core/communities/channelIcons'
import { usePreviewText } from '../../../../core/people/usePreviewText'
import { selectHasChannelPermission } from '../../../../core/realtime/permissions'
import { useGatewayStore } from '../../../../core/realtime/store'
import { toBasicPersonView } from '../../../../core/realtime/views'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'

/**
 * From this count on, the label gives no exact number.
 */
const MANY_UNREAD = 100

export function FeaturedChannelsSection({ home, communityId }: HomeSectionProps) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  return (
    <HomeSectionFrame
      title={t('home.featured')}
      action={
        <Button
          variant="ghost"
          size="sm"
          iconRight="chevron-right"
          onClick={() => navigate(`/c/${communityId}/channels`)}
        >
          {t('home.browseChannels')}
        </Button>
      }
      emptyText={t('home.noFeatured')}
    >
      {home.featured.length > 0 && (
        <div className="chome-cards">
          {home.featured.map((entry) => (
            <ChannelCard
              key={entry.channel.id}
              entry={entry}
              communityId={communityId}
              joinedAt={home.member.joinedAt}
            />
          ))}
        </div>
      )}
    </HomeSectionFrame>
  )
}

type FeaturedChannel = CommunityHome['featured'][number]

interface ChannelCardProps {
  entry: FeaturedChannel
  communityId: Snowflake
  joinedAt: IsoTime
}

function ChannelCard({ entry, communityId, joinedAt }: ChannelCardProps) {
  const { t } = useTranslation('community')
  const { channel, latestMessage } = entry
  // An empty result beside an existing message is shown as an attachment.
  const text = usePreviewText(latestMessage?.text ?? '', communityId)
  // Only matters without a latest message: the card then picks its text by whether the user could
  // write the first one. The restricted notice goes before both.
  const mayWrite = useGatewayStore((state) => selectHasChannelPermission(state, channel.id, 'SEND_MESSAGES'))
  const isRestricted = useGatewayStore((state) => state.channels[channel.id]?.nsfw)
  // A snowflake id contains its creation time, so the id alone dates the last message. For a
  // member who joined at 12:00:00, a message sent before 12:01:00 counts as from before, and with
  // no unread messages or mentions the card has no label. Without an id nothing counts as from
  // before.
  const lastId = useGatewayStore((state) => state.channels[channel.id]?.lastMessageId)
  // Newcomers have not read what was written before them. The message about their own arrival comes a moment later.
  const isFromBefore = lastId && snowflakeTime(lastId) < Date.parse(joinedAt) + MINUTE_MS
  // Unread messages or mentions bring up the label even if the last message is from before the
  // member joined.
  const hasNews = entry.mentionCount > 0 || entry.unreadCount > 0
  return (
    <Link to={`/c/${communityId}/${channel.id}`} className="chome-card">
      <span className="chome-card-head">
        <span className="chome-card-icon">
          <Icon name={channelIcon(channel.type)} size={18} />
        </span>
        <span className="chome-card-text">
          <span className="qv-t-label qv-truncate">{channel.name}</span>
          <span className="qv-t-caption qv-c-3 qv-truncate">{channel.topic || t('home.noTopic')}</span>
        </span>
      </span>
      <span className="chome-card-preview">
        {latestMessage ? (
          <>
            <Avatar person={latestMessage.author && toBasicPersonView(latestMessage.author)} size={22} decorative />
            <span className="chome-clamp2">
              <b>{latestMessage.authorName ?? latestMessage.author?.displayName}</b> {text || t('home.attachment')}
            </span>
          </>
        ) : (
          t(isRestricted ? 'channelSettings.nsfw' : mayWrite ? 'home.noMessages' : 'home.noMessagesYet')
        )}
      </span>
      {/* Where nobody has written, only arrivals can be new. */}
      {(latestMessage || isRestricted) && (hasNews || !isFromBefore) && (
        <span className={`chome-card-news ${hasNews ? 'is-new' : ''}`}>{newsText(entry, t)}</span>
      )}
    </Link>
  )
}

/**
 * The first match wins, so mentions hide the unread count: 2 mentions and 150 unread give the text
 * for 2 mentions. Without mentions, 100 unread give the text for many, 99 give the number, and 0
 * gives the text for being up to date.
 */
function newsText({ mentionCount, unreadCount }: FeaturedChannel, t: ReturnType<typeof useTranslation>['t']): string {
  if (mentionCount > 0) return t('home.mentions', { count: mentionCount })
  if (unreadCount >= MANY_UNREAD) return t('home.unreadMany')
  return unreadCount > 0 ? t('home.unread', { count: unreadCount }) : t('home.upToDate')
}
