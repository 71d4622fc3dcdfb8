import type { IsoTime, LocaleCode, MessageRecord, Snowflake } from '@kelva/contract/records'
import { JumpToPresent } from '@kelva/ui'
import { formatDate, formatTimeOfDay, isSameDay } from '@kelva/ui/kitFormat'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { countUnread } from './messageRows'

interface ListBannerProps {
  messages: readonly MessageRecord[]
  meId: Snowflake | null
  /** New messages below the view. */
  arrivals: number
  isAtPresent: boolean
  /** The first unread message, until the reader has seen it. */
  firstUnread: Snowflake | null
  /** Older ones are unread too, and have not been loaded. */
  hasOlderUnread: boolean
  /** The newest messages have not been loaded. */
  hasNewer: boolean
  isUnreadBelow: boolean
  onPresent: () => void
  onUnread: (messageId: Snowflake) => void
  onMarkRead: () => void
}

/** The button over the end of the list: to new messages, to unread ones, or back to the newest. */
export function ListBanner({
  messages,
  meId,
  arrivals,
  isAtPresent,
  firstUnread,
  hasOlderUnread,
  hasNewer,
  isUnreadBelow,
  onPresent,
  onUnread,
  onMarkRead,
}: ListBannerProps) {
  const { t } = useI18nNamespace('chat')
  const locale = useLanguage()
  if (arrivals > 0 && !isAtPresent) {
    return (
      <div className="chat-jumps">
        <JumpToPresent variant="banner" count={arrivals} onJump={onPresent} />
      </div>
    )
  }
  const unread = countUnread(messages, firstUnread, meId)
  const first = unread > 0 && messages.find(({ id }) => id === firstUnread)
  if (!first && isAtPresent) return null
  return (
    <div className="chat-jumps">
      {first && (
        <JumpToPresent
          variant="banner"
          count={unread}
          orMore={hasOlderUnread || hasNewer}
          since={hasOlderUnread ? undefined : t('banner.since', { time: formatMoment(first.createdAt, locale) })}
          direction={isUnreadBelow ? 'down' : 'up'}
          jumpLabel={t('banner.jumpUnread')}
          onJump={() => onUnread(first.id)}
          onMarkRead={onMarkRead}
        />
      )}
      {!isAtPresent && <JumpToPresent onJump={onPresent} />}
    </div>
  )
}

/** The time of day, and the day unless it is today. */
function formatMoment(moment: IsoTime, locale: LocaleCode): string {
  const date = new Date(moment)
  const time = formatTimeOfDay(date, locale)
  return isSameDay(date, new Date()) ? time : `${formatDate(date, locale, { day: 'numeric', month: 'long' })} ${time}`
}
