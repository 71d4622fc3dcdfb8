/*
 * Lists events page by page for the chosen tab, grouped under day headings or, for the past tab,
 * in a single grid. The query depends on community and tab, while the type filter works here on
 * what has been loaded. Loading and failure return early, so the lower part deals only with loaded
 * events. Cards are kept from needless rendering by a stable select callback that reaches the
 * page's latest handler through a ref.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import type { ScheduledEvent } from '@kelva/contract/records'
import { Button, EmptyState, EventCard, joinClassNames, Skeleton } from '@kelva/ui'
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { flattenEvents } from '../../../core/events/eventCaches'
import { eventPlace } from '../../../core/events/eventLook'
import { formatDayTitle, groupEventsByDay, useEventZone } from '../../../core/events/eventTime'
import { useEventCard, useEventWhen } from '../../../core/events/useEventCard'
import { StatusPageLink } from '../../../core/routes/errorPages'
import { useNow } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { recordRow } from '../../../shell/parts/recordRow'
import type { EventViewProps } from './EventBrowser'
import { useEventListQuery } from './eventViews'

const SKELETONS = 4
/**
 * Fewer than for the first load, because these appear below events that are already shown.
 */
const MORE_SKELETONS = 2

/** Events grouped by day; past events in one grid. */
export function EventList({ communityId, tab, types, selectedId, onSelect }: EventViewProps) {
  const { t } = useTranslation('events')
  const language = useLanguage()
  const zone = useEventZone()
  // One clock for the whole list, so that headings and cards agree on the current time.
  const now = useNow(MINUTE_MS)
  const query = useEventListQuery(communityId, tab)
  const loaded = useMemo(() => flattenEvents(query.data), [query.data])
  // Filtering can empty a page that did load, so `loaded` and not `events` decides below whether a
  // failure takes over the whole view.
  const events = types.size > 0 ? loaded.filter(({ type }) => types.has(type)) : loaded

  // The page passes a new function whenever its address changes; the cards must not render again for that.
  const latest = useRef(onSelect)
  // Without a dependency list this runs after each render, so a click always reaches the handler
  // of the latest one.
  useEffect(() => {
    latest.current = onSelect
  })
  // Never changes its identity, because it reads the ref at the time of the click and not when it
  // is created.
  const select = useCallback((event: ScheduledEvent) => latest.current(event), [])

  // Both layouts use this: the past tab calls it once with all events, the others once per day.
  const grid = (items: readonly ScheduledEvent[]) => (
    <ul className="event-grid">
      {items.map((event) => (
        <EventItem
          key={event.id}
          event={event}
          now={now}
          isSelected={event.id === selectedId}
          isPast={tab === 'past'}
          showsCommunity={!communityId}
          onSelect={select}
        />
      ))}
    </ul>
  )
  if (query.isPending) return <EventListSkeleton />
  // An error replaces the view only if nothing was loaded. If a later page fails, the events
  // already there stay.
  if (query.isError && loaded.length === 0) {
    return (
      <EmptyState
        kind="server-error"
        action={
          <>
            <Button variant="secondary" icon="refresh" loading={query.isFetching} onClick={() => void query.refetch()}>
              {t('retry')}
            </Button>
            <StatusPageLink />
          </>
        }
      />
    )
  }
  return (
    <>
      {tab === 'past' && events.length > 0 && grid(events)}
      {tab !== 'past' && events.length > 0 && (
        <div className="event-days">
          {groupEventsByDay(events, zone).map(({ key, iso, items }) => (
            <section key={`${key} ${items[0]?.id}`} className="event-day">
              <h2 className="event-day-title">
                {formatDayTitle(iso, now, language, zone)}
                <span>{t('dayCount', { count: items.length })}</span>
              </h2>
              {grid(items)}
            </section>
          ))}
        </div>
      )}
      {/* There may be some on a page that has not been loaded yet. */}
      {events.length === 0 && !query.hasNextPage && <EmptyState kind="no-events" description={t(`empty.${tab}`)} />}
      <LoadMore
        query={query}
        label={t('more')}
        placeholder={<EventListSkeleton rows={MORE_SKELETONS} />}
        className="event-more"
      />
    </>
  )
}

/**
 * Also serves as the placeholder for further pages, with a smaller number of rows.
 */
export function EventListSkeleton({ rows = SKELETONS }: { rows?: number }) {
  return (
    <div className="event-grid" aria-busy="true">
      {Array.from({ length: rows }, (_, index) => (
        <Skeleton key={index} h={140} r="var(--radius-lg)" />
      ))}
    </div>
  )
}

/**
 * `now` is handed down so that the items share one clock. `isPast` takes away the interest toggle,
 * and `showsCommunity` selects `eventPlace` instead of the channel name or location.
 */
interface EventItemProps {
  event: ScheduledEvent
  now: number
  isSelected: boolean
  isPast: boolean
  showsCommunity: boolean
  onSelect: (event: ScheduledEvent) => void
}

const EventItem = recordRow(function EventItem({
  event,
  now,
  isSelected,
  isPast,
  showsCommunity,
  onSelect,
}: EventItemProps) {
  const card = useEventCard(event)
  const item = useRef<HTMLLIElement>(null)
  // The panel that opens beside the list makes it narrower, which moves the event down.
  useLayoutEffect(() => {
    // `nearest` leaves the page still if the item is already in full view. It also runs on mount,
    // so an event named by the address is brought into view once its row appears.
    if (isSelected) item.current?.scrollIntoView({ block: 'nearest' })
  }, [isSelected])
  return (
    <li ref={item} className={joinClassNames('event-item', isSelected && 'is-selected')}>
      <EventCard
        {...card}
        variant="row"
        when={useEventWhen(event, now)}
        where={showsCommunity ? eventPlace(event) : (event.channel?.name ?? event.location)}
        onToggleInterest={isPast ? undefined : card.onToggleInterest}
        onOpen={() => onSelect(event)}
      />
    </li>
  )
}, 'li')
