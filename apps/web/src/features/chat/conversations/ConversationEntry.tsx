/*
 * Draws one row of the conversation list: picture, title, a line of detail, mentions, the time of
 * the last message and a button to close or leave. Data about people, unread messages and muting
 * is read from the stores, so a row follows changes there without its parent. Groups and direct
 * conversations share the layout but differ in picture, detail line and the label of the last
 * button.
 */
import type { DmChannel } from '@kelva/contract/records'
import { snowflakeDate } from '@kelva/contract/snowflake'
import { Avatar, Count, IconButton, joinClassNames, PresenceLabel, useUiText } from '@kelva/ui'
import { activityText } from '@kelva/ui/activity'
import type { PersonView } from '@kelva/ui/views'
import { memo } from 'react'
import { Link } from 'react-router'
import { dmDisplayName, freshUser } from '../../../core/people/conversations'
import { usePerson } from '../../../core/people/usePerson'
import { useMutedUsersStore } from '../../../core/realtime/mutedUsers'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectChannelUnread, selectIsMuted } from '../../../core/realtime/views'
import { formatRelativeTime } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { GroupDmIcon } from '../../../shell/parts/GroupDmIcon'

const PICTURE_SIZE = 40

interface ConversationEntryProps {
  conversation: DmChannel
  /**
   * The time that ages are counted from. The row is memoized and has no timer, so "how long ago"
   * moves on when the parent passes a new value.
   */
  now: number
  onClose: (conversation: DmChannel) => void
}

/** One conversation of the list. */
export const ConversationEntry = memo(function ConversationEntry({
  conversation,
  now,
  onClose,
}: ConversationEntryProps) {
  const { t } = useI18nNamespace('social')
  const uiText = useUiText()
  const language = useLanguage()
  // `recipients` is counted without the user: three recipients are shown as four members. The time
  // of the last message is read from its id, and a conversation without one shows no time.
  const { id, type, recipients, lastMessageId } = conversation
  const isGroup = type === 'GROUP_DM'
  const title = useGatewayStore((state) => dmDisplayName(conversation, state.users, t('dm.unnamed')))
  // The other person of a direct conversation; undefined for a group or when there are no
  // recipients.
  const other = useGatewayStore((state) => {
    const first = isGroup ? undefined : recipients[0]
    return first && freshUser(state.users, first)
  })
  // Runs for groups too, because hooks may not be conditional; the result is then left unused.
  const person = usePerson(other)
  const { unread, mentions } = useGatewayStore((state) => selectChannelUnread(state, id))
  const isMuted = useGatewayStore((state) => selectIsMuted(state, id))
  // Muting the person hides both the unread mark and the number of mentions. Muting the
  // conversation hides only the mark, so three mentions there still show as 3.
  const isQuiet = useMutedUsersStore(({ ids }) => other !== undefined && ids.includes(other.id))

  return (
    <li className={joinClassNames('dm-entry', unread && !isQuiet && !isMuted && 'is-unread')}>
      <Link to={`/messages/${id}`} className="dm-entry-link">
        {isGroup ? (
          <GroupDmIcon dm={conversation} size={PICTURE_SIZE} />
        ) : (
          <Avatar person={person} size={PICTURE_SIZE} status={person.status} decorative />
        )}
        <span className="dm-entry-text">
          <span className="dm-entry-title qv-truncate">{title}</span>
          <span className="qv-t-sm qv-c-3 qv-truncate">
            {!isGroup && <PresenceLabel status={person.status} />}
            {isGroup ? t('dm.memberCount', { count: recipients.length + 1 }) : personLine(uiText, person)}
          </span>
        </span>
        {mentions > 0 && !isQuiet && <Count label={t('dm.mentions', { count: mentions })}>{mentions}</Count>}
        {lastMessageId && (
          <time className="dm-entry-time" dateTime={snowflakeDate(lastMessageId).toISOString()}>
            {formatRelativeTime(snowflakeDate(lastMessageId), now, language)}
          </time>
        )}
      </Link>
      <IconButton
        size="sm"
        icon="close"
        className="dm-entry-close"
        label={t(isGroup ? 'group.leaveNamed' : 'dm.closeNamed', { name: title })}
        onClick={() => onClose(conversation)}
      />
    </li>
  )
})

/**
 * An activity is shown only while the person is not offline; otherwise the line falls back to the
 * handle, which is a bare "@" when there is none.
 */
function personLine(uiText: ReturnType<typeof useUiText>, { status, activity, handle = '' }: PersonView): string {
  return status !== 'offline' && activity ? activityText(uiText, activity) : `@${handle}`
}
