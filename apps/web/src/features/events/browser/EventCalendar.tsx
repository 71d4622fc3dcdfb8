/*
 * Shows a month of events as a table of days in the user's event zone. The shown month gives a
 * time range, for which future and past events are fetched page by page, merged and sorted. The
 * component then filters them by type and interest and files them under day keys that match the
 * cells of the grid. Day keys, range and displayed times must all use the same zone, or an event
 * near midnight would land on the wrong day.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import type { ScheduledEvent, Snowflake } from '@kelva/contract/records'
import { Banner, Button, IconButton, joinClassNames, Skeleton } from '@kelva/ui'
import { useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { flattenEvents } from '../../../core/events/eventCaches'
import { useCommunityEvents, useMyEvents } from '../../../core/events/events'
import {
  beginningOf,
  formatZonedTime,
  monthRangeInZone,
  useEventZone,
  zonedDayKey,
} from '../../../core/events/eventTime'
import { type MonthGridCell, monthGrid, weekdayNames } from '../../../core/events/months'
import { formatMonthYear, useNow } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import type { EventViewProps } from './EventBrowser'

/**
 * Further events of a day are only counted: with 5 events the cell has three buttons and a
 * remainder of 2.
 */
const SHOWN_A_DAY = 3
/** While a month loads, every sixth day shows a placeholder. */
const SKELETON_STEP = 6

/**
 * `month` runs from 1 to 12, so it is lowered by one where a `Date` is built from it.
 */
interface Month {
  year: number
  month: number
}

/**
 * Takes a key that starts with year and month: '2026-12-05' gives year 2026 and month 12, and the
 * day is dropped.
 */
const monthOf = (dayKey: string): Month => {
  const [year = 0, month = 1] = dayKey.split('-').map(Number)
  return { year, month }
}

/**
 * Wraps at the ends of the year: December 2026 moved by 1 is January 2027, and January 2026 moved
 * by -1 is December 2025. It handles single steps only.
 */
function moved({ year, month }: Month, by: -1 | 1): Month {
  const next = month + by
  if (next < 1) return { year: year - 1, month: 12 }
  return next > 12 ? { year: year + 1, month: 1 } : { year, month: next }
}

/** The future and past events of the month, of one community or of all. */
function useMonthEvents(communityId: Snowflake | undefined, { year, month }: Month, zone: string) {
  // Memoized so that the queries get the same range object until the month or the zone changes.
  const range = useMemo(() => monthRangeInZone(year, month, zone), [year, month, zone])
  const id = communityId ?? ''
  const isOne = Boolean(communityId)
  // Hooks must run in the same order on each render, so both pairs are called whether or not a
  // community is given. `isOne` goes to them with opposite values, and only the matching pair is
  // read below.
  const mine = [useMyEvents('upcoming', false, range, !isOne), useMyEvents('completed', false, range, !isOne)]
  const community = [
    useCommunityEvents(id, 'upcoming', false, isOne, range),
    useCommunityEvents(id, 'completed', false, isOne, range),
  ]
  const [upcoming, past] = isOne ? community : mine
  const events = useMemo(() => {
    const unique = new Map<Snowflake, ScheduledEvent>()
    for (const event of [...flattenEvents(upcoming?.data), ...flattenEvents(past?.data)]) {
      // An event that ends between the two requests is in both answers.
      if (!unique.has(event.id)) unique.set(event.id, event)
    }
    // Sorted by `beginningOf` and not by the planned start, in line with the times shown in the
    // cells. The days filled from this list keep its order.
    return [...unique.values()].sort((a, b) => Date.parse(beginningOf(a)) - Date.parse(beginningOf(b)))
  }, [upcoming?.data, past?.data])
  const queries = isOne ? community : mine
  // Load all pages: a day whose events are on a later page would look empty.
  useEffect(() => {
    // Runs after each render and asks for one more page per query, until none is left.
    // `isFetching` prevents a second request for the same page, and `isError` stops the loop after
    // a failure, which then waits for `retry`.
    for (const { hasNextPage, isFetching, isError, fetchNextPage } of queries) {
      if (hasNextPage && !isFetching && !isError) void fetchNextPage()
    }
  })
  return {
    events,
    isLoading: queries.some((query) => query.isPending && query.isFetching),
    hasFailed: queries.some((query) => query.isLoadingError || query.isFetchNextPageError),
    // A query that never loaded starts again, while one that failed on a later page fetches just
    // that page and keeps what it has. Queries without a failure are left alone.
    retry: () => {
      for (const { isLoadingError, isFetchNextPageError, refetch, fetchNextPage } of queries) {
        if (isLoadingError) void refetch()
        else if (isFetchNextPageError) void fetchNextPage()
      }
    },
  }
}

export function EventCalendar({ communityId, tab, types, selectedId, onSelect }: EventViewProps) {
  const { t } = useTranslation('events')
  const language = useLanguage()
  const zone = useEventZone()
  const today = zonedDayKey(useNow(MINUTE_MS), zone)
  // Only the first render takes the month from today. When midnight passes into a new month, the
  // shown one stays until the user moves.
  const [shown, setShown] = useState(() => monthOf(today))
  const { events, isLoading, hasFailed, retry } = useMonthEvents(communityId, shown, zone)
  const cells = useMemo(() => monthGrid(shown.year, shown.month), [shown])
  // Maps a day key to its events. Days without any have no entry, so the table falls back to an
  // empty list.
  const days = useMemo(() => {
    const byDay = new Map<string, ScheduledEvent[]>()
    for (const event of events) {
      if (types.size > 0 && !types.has(event.type)) continue
      // Only the interested tab narrows the calendar; under the other tabs both future and past
      // events stay in the month.
      if (tab === 'interested' && !event.me.interested) continue
      const began = zonedDayKey(beginningOf(event), zone)
      // A month has the events that were planned for it, and one of them may have been started in the month before.
      const key = cells.some((cell) => cell.key === began) ? began : zonedDayKey(event.startsAt, zone)
      byDay.set(key, [...(byDay.get(key) ?? []), event])
    }
    return byDay
  }, [events, types, tab, zone, cells])

  return (
    <div className="event-calendar">
      <div className="event-calendar-head">
        <IconButton icon="back" label={t('cal.prev')} onClick={() => setShown(moved(shown, -1))} />
        <h2 aria-live="polite">{formatMonthYear(new Date(shown.year, shown.month - 1), language)}</h2>
        <IconButton icon="forward" label={t('cal.next')} onClick={() => setShown(moved(shown, 1))} />
        <Button size="sm" variant="secondary" onClick={() => setShown(monthOf(today))}>
          {t('cal.today')}
        </Button>
      </div>
      {hasFailed && (
        <Banner
          tone="danger"
          icon="warning"
          action={
            <Button size="sm" variant="secondary" icon="refresh" onClick={retry}>
              {t('retry')}
            </Button>
          }
        >
          {t('cal.failed')}
        </Banner>
      )}
      <table className="event-month" aria-busy={isLoading}>
        <thead>
          <tr>
            {weekdayNames(language).map((name) => (
              <th key={name} scope="col">
                {name}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {Array.from({ length: cells.length / 7 }, (_, week) => (
            <tr key={cells[week * 7]?.key}>
              {cells.slice(week * 7, week * 7 + 7).map((cell) => (
                <CalendarDay
                  key={cell.key}
                  cell={cell}
                  events={days.get(cell.key) ?? []}
                  isToday={cell.key === today}
                  isLoading={isLoading}
                  selectedId={selectedId}
                  onSelect={onSelect}
                />
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

/**
 * `events` holds the whole day, already filtered and sorted; the cell itself does the cutting.
 */
interface CalendarDayProps extends Pick<EventViewProps, 'selectedId' | 'onSelect'> {
  cell: MonthGridCell
  events: readonly ScheduledEvent[]
  isToday: boolean
  isLoading: boolean
}

function CalendarDay({ cell, events, isToday, isLoading, selectedId, onSelect }: CalendarDayProps) {
  const { t } = useTranslation('events')
  const language = useLanguage()
  const zone = useEventZone()
  const { day, inMonth } = cell
  // The label counts the whole day, including events that have no button, and an empty day is just
  // its number.
  const label = events.length > 0 ? `${day} · ${t('dayCount', { count: events.length })}` : String(day)
  return (
    <td
      className={joinClassNames(!inMonth && 'is-out', isToday && 'is-today')}
      aria-label={label}
      aria-current={isToday ? 'date' : undefined}
    >
      <span className="event-month-day">{day}</span>
      {isLoading && inMonth && day % SKELETON_STEP === 0 && <Skeleton h={18} />}
      {events.slice(0, SHOWN_A_DAY).map((event) => (
        <button
          key={event.id}
          type="button"
          title={event.name}
          className={joinClassNames(
            'event-month-event',
            event.status === 'ACTIVE' && 'is-live',
            event.status === 'COMPLETED' && 'is-past',
            event.id === selectedId && 'is-selected',
          )}
          onClick={() => onSelect(event)}
        >
          <time dateTime={beginningOf(event)}>{formatZonedTime(beginningOf(event), language, zone)}</time>
          <span>{event.name}</span>
        </button>
      ))}
      {events.length > SHOWN_A_DAY && (
        <span className="event-month-more">{t('cal.more', { count: events.length - SHOWN_A_DAY })}</span>
      )}
    </td>
  )
}
