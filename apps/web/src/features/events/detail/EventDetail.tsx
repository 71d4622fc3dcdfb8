/*
 * Loads one event by its id and shows it in a side panel. EventDetail chooses between the facts, a
 * notice that the event is missing, a skeleton and an error with a retry, and the frame around
 * them stays the same. EventFacts then hands the one loaded record to the parts for status, time
 * and place, actions, interested people and management. The close callback reaches a button in
 * each of these states, while the delete callback is only passed on to the management part.
 */
import type { ScheduledEvent, Snowflake } from '@kelva/contract/records'
import {
  Avatar,
  Button,
  CommunityIcon,
  Cover,
  EmptyState,
  eventCoverImage,
  ForeignLink,
  Icon,
  IconButton,
  Skeleton,
} from '@kelva/ui'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { EVENT_TYPE_ICONS } from '../../../core/events/eventLook'
import { useEventDetail } from '../../../core/events/events'
import { beginningOf, formatEventDateLine, useEventZone } from '../../../core/events/eventTime'
import { hasCommunityPermission, isPreviewingRoles } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { ApiError } from '../../../core/server/api'
import { useLanguage } from '../../../core/texts/i18n'
import { RichText } from '../../chat'
import { EventActions } from './EventActions'
import { EventStatusBadge } from './EventStatusBadge'
import { InterestedPeople } from './InterestedPeople'
import { ManageEvent } from './ManageEvent'
import { usePanelFocus } from './usePanelFocus'
import './eventDetail.css'

const COVER_SEED = 2
/** The status codes for an event that this person cannot see, or that does not exist. */
const GONE = [400, 403, 404]

interface EventDetailProps {
  eventId: Snowflake
  /**
   * Without this callback no state of the panel shows a close button.
   */
  onClose?: () => void
  /**
   * Called after a successful deletion, and only if the user is still at the place where the
   * deletion began.
   */
  onDeleted?: () => void
}

/** One event in full, with the viewer's actions. */
export function EventDetail({ eventId, onClose, onDeleted }: EventDetailProps) {
  const { t } = useTranslation('events')
  const { data: event, error, isFetching, refetch } = useEventDetail(eventId)
  // The cache keeps earlier data also when the event is closed to the viewer.
  const isGone = error instanceof ApiError && GONE.includes(error.status)

  // The order of the checks matters. An event that is already loaded stays visible when a later
  // request fails with, say, status 500, but a 404 hides it at once, although the cache still
  // holds it.
  function body(): ReactNode {
    if (event && !isGone) return <EventFacts event={event} onClose={onClose} onDeleted={onDeleted} />
    const close = onClose && (
      <Button variant="secondary" onClick={onClose}>
        {t('detail.close')}
      </Button>
    )
    if (isGone) {
      return (
        <EmptyState kind="no-events" title={t('detail.missing')} description={t('detail.missingBody')} action={close} />
      )
    }
    // No error yet means the first load is still running. An error with a request under way means
    // a retry, so pressing the retry button brings the skeleton back until the answer comes.
    if (!error || isFetching) return <DetailSkeleton onClose={onClose} />
    return (
      <EmptyState
        kind="server-error"
        action={
          <>
            <Button variant="secondary" icon="refresh" onClick={() => void refetch()}>
              {t('retry')}
            </Button>
            {close}
          </>
        }
      />
    )
  }
  // The aside remains the same element while its content changes from skeleton to facts, so focus
  // given to it on opening is not lost when the event arrives. The tabIndex of -1 lets a script
  // focus it without making it a stop of the Tab key.
  return (
    <aside ref={usePanelFocus()} tabIndex={-1} className="qv-panel event-panel" aria-label={t('detail.label')}>
      {body()}
    </aside>
  )
}

type CloseProps = Pick<EventDetailProps, 'onClose'>

/** Placed on the cover, also while that is loading. */
function CloseButton({ onClose }: CloseProps) {
  const { t } = useTranslation('events')
  if (!onClose) return null
  return <IconButton icon="close" label={t('detail.close')} className="event-panel-close" onClick={onClose} />
}

/**
 * Keeps the close button, so that a slow request does not hold the user in the panel.
 */
function DetailSkeleton({ onClose }: CloseProps) {
  return (
    <div className="event-panel-scroll" aria-busy="true">
      <div className="event-panel-cover">
        <Skeleton h={180} r={0} />
        <CloseButton onClose={onClose} />
      </div>
      <div className="event-panel-body">
        <Skeleton w="70%" h={24} />
        <Skeleton w="90%" h={16} />
        <Skeleton h={96} />
      </div>
    </div>
  )
}

type EventFactsProps = Omit<EventDetailProps, 'eventId'> & { event: ScheduledEvent }

/** The event contains the user's own permissions; a role preview has only those of its roles. */
function useMayManage({ communityId, me, status }: ScheduledEvent): boolean {
  // Outside a role preview this is false and the event's own answer decides. Within one, the
  // previewed roles must include MANAGE_EVENTS.
  const isBarred = useGatewayStore(
    (state) => isPreviewingRoles(state, communityId) && !hasCommunityPermission(state, communityId, 'MANAGE_EVENTS'),
  )
  // The preview can only take the permission away: when canManage is false, no previewed role
  // turns it on. A canceled event offers no management at all, but a completed one does, so that
  // it can still be deleted.
  return me.canManage && status !== 'CANCELED' && !isBarred
}

function EventFacts({ event, onClose, onDeleted }: EventFactsProps) {
  const { t } = useTranslation('events')
  const mayManage = useMayManage(event)
  const { community, communityId, name, type, description } = event
  return (
    <div className="event-panel-scroll">
      <div className="event-panel-cover">
        <Cover image={eventCoverImage(event)} seed={COVER_SEED} />
        <div className="event-panel-marks">
          <EventStatusBadge event={event} />
          <span className="event-panel-type">
            <Icon name={EVENT_TYPE_ICONS[type]} size={14} />
            {t(`type.${type}`)}
          </span>
        </div>
        <CloseButton onClose={onClose} />
      </div>
      <div className="event-panel-body">
        <Link to={`/c/${communityId}`} className="event-panel-community">
          <CommunityIcon
            community={{
              id: communityId,
              name: community.name,
              icon: { src: community.iconUrl, art: community.iconArt },
            }}
            size={20}
          />
          <span className="qv-truncate">{community.name}</span>
        </Link>
        <h2 className="qv-t-h2 event-panel-name">{name}</h2>
        <WhenAndWhere event={event} />
        <EventActions event={event} />
        {description && (
          <section aria-label={t('detail.about')}>
            <RichText content={description} communityId={communityId} />
          </section>
        )}
        <InterestedPeople event={event} />
        {mayManage && <ManageEvent event={event} onDeleted={onDeleted} />}
      </div>
    </div>
  )
}

function WhenAndWhere({ event }: { event: ScheduledEvent }) {
  const { t } = useTranslation('events')
  const language = useLanguage()
  const zone = useEventZone()
  const { type, endsAt, creator } = event
  // For an event that was started early this is the moment when it really began, not the planned
  // one. The time element and the visible text both use it, so they cannot disagree.
  const start = beginningOf(event)
  return (
    <ul className="event-facts">
      <li>
        <Icon name="calendar" size={18} />
        <time dateTime={start}>{formatEventDateLine(start, endsAt, language, zone)}</time>
      </li>
      <li>
        <Icon name={EVENT_TYPE_ICONS[type]} size={18} />
        <EventPlace event={event} />
      </li>
      {creator && (
        <li>
          <Avatar person={toBasicPersonView(creator)} size={18} decorative />
          <span>{t('detail.host', { name: creator.displayName })}</span>
        </li>
      )}
    </ul>
  )
}

/**
 * A channel wins over a written location, and the location is read only when there is no channel.
 */
function EventPlace({ event: { communityId, channel, location } }: { event: ScheduledEvent }) {
  const { t } = useTranslation('events')
  if (channel) return <Link to={`/c/${communityId}/${channel.id}`}>{channel.name}</Link>
  // A location of nothing but spaces becomes empty here and so falls through to the text for no
  // location.
  const place = location?.trim()
  // The whole text must be one http or https address without spaces. An address with other words
  // around it stays plain text, and so does any other scheme.
  if (place && /^https?:\/\/\S+$/i.test(place)) {
    return <ForeignLink href={place}>{place}</ForeignLink>
  }
  return <span>{place || t('detail.noLocation')}</span>
}
