import type { ScheduledEvent } from '@kelva/contract/records'
import { Badge, type BadgeProps, eventDateBadge, Icon, type IconName } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { Link } from 'react-router'
import { beginningOf, formatZonedEnd, useEventZone } from '../../../core/events/eventTime'
import { hasPage } from '../../../core/routes/pages'
import { formatDateTimeLong } from '../../../core/texts/format'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import '../lists.css'
import './events.css'

const STATUS_TONES: Record<ScheduledEvent['status'], BadgeProps['tone']> = {
  SCHEDULED: 'accent',
  ACTIVE: 'live',
  COMPLETED: 'neutral',
  CANCELED: 'outline',
}
const TYPE_ICONS: Record<ScheduledEvent['type'], IconName> = {
  VOICE: 'voice-channel',
  STAGE: 'stage',
  VIDEO: 'video',
  EXTERNAL: 'location',
}

interface SettingsEventListProps {
  events: readonly ScheduledEvent[]
  /** The id of what names the list. */
  labelledBy: string
}

export function SettingsEventList({ events, labelledBy }: SettingsEventListProps) {
  return (
    <ul className="adm-rows" aria-labelledby={labelledBy}>
      {events.map((event) => (
        <SettingsEventRow key={event.id} event={event} />
      ))}
    </ul>
  )
}

function placeOf({ type, location, channel, channelId }: ScheduledEvent, t: TFunction): string {
  const name = type === 'EXTERNAL' ? location : channel?.name
  return name || t(type !== 'EXTERNAL' && channelId ? 'events.hiddenChannel' : 'events.noLocation')
}

function SettingsEventRow({ event }: { event: ScheduledEvent }) {
  const { t, lang } = useCommunitySettingsI18n()
  const zone = useEventZone()
  const { id, communityId, name, type, status, endsAt, interestedCount, creator } = event
  const start = new Date(beginningOf(event))
  const { day, month } = eventDateBadge(lang, start, zone)
  return (
    <li className="adm-row">
      <span className="adm-event-date" aria-hidden="true">
        <b>{day}</b>
        {month}
      </span>
      <div className="adm-row-text">
        {hasPage('/c/0/events/0') ? (
          <Link to={`/c/${communityId}/events/${id}`} className="qv-t-label adm-event-link">
            {name}
          </Link>
        ) : (
          <span className="qv-t-label">{name}</span>
        )}
        <span className="qv-t-sm qv-c-2">
          <time dateTime={beginningOf(event)}>{formatDateTimeLong(start, lang, zone)}</time>
          {endsAt && ` – ${formatZonedEnd(start, endsAt, lang, zone)}`}
        </span>
        <span className="qv-t-caption qv-c-3 adm-event-facts">
          <span>
            <Icon name={TYPE_ICONS[type]} size={14} />
            {`${t(`events.types.${type}`)} · ${placeOf(event, t)}`}
          </span>
          <span>{t('events.interested', { count: interestedCount })}</span>
          {creator && <span>{t('events.host', { name: creator.displayName })}</span>}
        </span>
      </div>
      <Badge tone={STATUS_TONES[status]} icon={status === 'ACTIVE' ? 'stream' : undefined}>
        {t(`events.status.${status}`)}
      </Badge>
    </li>
  )
}
