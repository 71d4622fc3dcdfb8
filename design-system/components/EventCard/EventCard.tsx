/*
 * Shows an event as a card or a compact row, with a cover, a date badge, the time, the title, the
 * place and the people interested. The component holds no state of its own: the parent passes
 * going and live, and hears of a press through onToggleInterest or onOpen. One start date feeds
 * both the badge and the line of text, but only the badge follows the timeZone prop. The text goes
 * by the device's zone, so a caller that needs another zone there passes when.
 */
import { type ReactNode, useId } from 'react'
import { clickableRowProps } from '../../clickableRow'
import { useFormatCount } from '../../counts'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { formatDate } from '../../kitFormat'
import { useUiLocale, useUiText } from '../../locale'
import type { ImageRef, PersonView } from '../../views'
import { AvatarStack } from '../AvatarStack/AvatarStack'
import { Badge } from '../Badge/Badge'
import { Button } from '../Button/Button'
import { Cover } from '../Cover/Cover'
import { Icon } from '../Icon/Icon'
import { eventCardWhen, eventDateBadge } from './eventLook'
import '../Card/Card.css'
import './EventCard.css'

const COVER_SEED = 2
const SHOWN_PEOPLE = 3

export type EventCardType = 'stage' | 'voice' | 'video' | 'external'

/**
 * The Record type makes the compiler ask for an icon as soon as a new event type is added.
 */
const TYPE_ICONS: Record<EventCardType, IconName> = {
  stage: 'stage',
  voice: 'voice-channel',
  video: 'camera',
  external: 'location',
}

export interface EventCardProps {
  title: string
  /**
   * Anything the Date constructor takes; a number is in milliseconds since 1970.
   */
  start: Date | number | string
  /** The time zone for the day; without it, the device's. */
  timeZone?: string
  /** In place of the start as the device's time zone has it. */
  when?: ReactNode
  where?: ReactNode
  cover?: ImageRef | null
  type?: EventCardType
  /**
   * Supplies the avatars and, when no interestedCount is given, the number as well. A given count
   * of 0 is kept, since defaults replace only undefined, and then the avatars show without a
   * number.
   */
  interested?: readonly PersonView[]
  /** How many are interested, when more than the listed people. */
  interestedCount?: number
  /** The viewer is interested. */
  going?: boolean
  /** It is happening now. */
  live?: boolean
  /** A compact row in place of the full card. */
  variant?: 'card' | 'row'
  /** The moment that the text of the start is relative to. */
  now?: Date | number
  /** Shows the hovered state. */
  hover?: boolean
  /** Without it there is no button, as for what is over. */
  onToggleInterest?: (interested: boolean) => void
  /**
   * Also decides the card's label: aria-labelledby is set only when the card can be opened.
   */
  onOpen?: () => void
  className?: string
}

/** An event as every list shows it. */
export function EventCard({
  title,
  start,
  timeZone,
  when,
  where,
  cover,
  type = 'stage',
  interested = [],
  interestedCount = interested.length,
  going = false,
  live = false,
  variant = 'card',
  now,
  hover = false,
  onToggleInterest,
  onOpen,
  className,
}: EventCardProps) {
  const text = useUiText()
  const locale = useUiLocale()
  const formatCount = useFormatCount()
  // Unique to each card, so that in a list every card is labelled by its own title.
  const titleId = useId()
  const startDate = new Date(start)
  const isRow = variant === 'row'
  // The last part of a text key. Being interested comes before the variant: a row with going set
  // uses "interested", a row without it "interestShort", and a full card without it "interest".
  const interestText = going ? 'interested' : isRow ? 'interestShort' : 'interest'
  // The mark on the cover and the number of interested people are left out of a row. On a full
  // card, live takes the place of the event type. The button asks for the opposite of going, and
  // its look changes only once the parent passes the new value.
  return (
    <div
      className={joinClassNames(
        'qv-card',
        'qv-event',
        'is-interactive',
        isRow && 'qv-event--row',
        hover && 'is-hover',
        className,
      )}
      {...clickableRowProps(onOpen, 'article')}
      {...(onOpen && { 'aria-labelledby': titleId })}
    >
      <div className="qv-event-cover">
        <Cover image={cover} seed={COVER_SEED} />
        <DateBadge start={startDate} timeZone={timeZone} />
        {!isRow && (
          <span className="qv-event-mark">
            {live ? (
              <Badge tone="live">{text('cards.event.live')}</Badge>
            ) : (
              <span className="qv-event-type">
                <Icon name={TYPE_ICONS[type]} size={13} />
                {text(`cards.event.type.${type}`)}
              </span>
            )}
          </span>
        )}
      </div>
      <div className="qv-event-body">
        <div className="qv-event-when">
          <Icon name="calendar" size={14} />
          <span className="qv-truncate">
            {when ?? eventCardWhen(text, locale, startDate, new Date(now ?? Date.now()))}
          </span>
        </div>
        <div id={titleId} className="qv-event-title qv-t-h3">
          {title}
        </div>
        {where && <div className="qv-t-caption qv-c-3 qv-truncate">{where}</div>}
        <div className="qv-event-foot">
          <AvatarStack people={interested} size={isRow ? 20 : 22} max={SHOWN_PEOPLE} />
          {!isRow && interestedCount > 0 && (
            <span className="qv-t-caption qv-c-3 qv-truncate">
              {text('cards.event.interestedCount', { count: formatCount(interestedCount) })}
            </span>
          )}
          {onToggleInterest && (
            <Button
              size="sm"
              variant={going ? 'accent-soft' : 'secondary'}
              icon={going ? 'check' : 'star'}
              onClick={() => onToggleInterest(!going)}
            >
              {text(`cards.event.${interestText}`)}
            </Button>
          )}
        </div>
      </div>
    </div>
  )
}

/**
 * The short day and month are presented as one image whose label is the full date, so that
 * assistive technology reads a whole date and not two fragments.
 */
function DateBadge({ start, timeZone }: { start: Date; timeZone?: string }) {
  const locale = useUiLocale()
  // The zone must be the same here and in the label, or the two could name different days: 21:30
  // UTC on 31 March is day 1 in Istanbul and day 31 in New York. Without a zone both use the
  // device's.
  const { day, month } = eventDateBadge(locale, start, timeZone)
  return (
    <span className="qv-event-date" role="img" aria-label={formatDate(start, locale, { dateStyle: 'full', timeZone })}>
      <b>{day}</b>
      {month}
    </span>
  )
}
