/*
 * Shows the next events as cards, or an empty state that leads to the communities to discover. The
 * section itself is drawn in both cases. The time is read once for the list, while each card works
 * out its own texts, zone and target page.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import type { ScheduledEvent } from '@kelva/contract/records'
import { EmptyState, EventCard } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { eventPath, eventPlace } from '../../core/events/eventLook'
import { beginningOf, formatEventWhen, useEventZone } from '../../core/events/eventTime'
import { useEventCard } from '../../core/events/useEventCard'
import { hasPage } from '../../core/routes/pages'
import { useNow } from '../../core/texts/format'
import { useLanguage } from '../../core/texts/i18n'
import { recordRow } from '../../shell/parts/recordRow'
import { HomeLink } from './HomeLink'
import { HomeSection } from './HomeSection'

/**
 * The first three are taken in the order given; nothing is sorted here, so the list has to arrive
 * with the nearest events first.
 */
const SHOWN = 3

/** The next events in the person's communities. */
export function HomeUpcomingEvents({ list }: { list: readonly ScheduledEvent[] }) {
  const { t } = useTranslation('home')
  const now = useNow(MINUTE_MS)
  return (
    <HomeSection title={t('events.title')} action={<HomeLink to="/events">{t('events.all')}</HomeLink>}>
      {list.length > 0 ? (
        <div className="home-grid">
          {list.slice(0, SHOWN).map((event) => (
            <UpcomingEvent key={event.id} event={event} now={now} />
          ))}
        </div>
      ) : (
        <div className="qv-card">
          <EmptyState
            kind="no-events"
            size={96}
            headingLevel={3}
            action={
              <HomeLink to="/discover" icon="discover">
                {t('events.discover')}
              </HomeLink>
            }
          />
        </div>
      )}
    </HomeSection>
  )
}

/**
 * The values of `useEventCard` are spread first, so `when`, `where` and `onOpen` below win over
 * any of the same name.
 */
const UpcomingEvent = recordRow(function UpcomingEvent({ event, now }: { event: ScheduledEvent; now: number }) {
  const navigate = useNavigate()
  const language = useLanguage()
  const timeZone = useEventZone()
  // If this page does not exist, `onOpen` stays undefined and the card leads nowhere.
  const page = eventPath(event)
  return (
    <EventCard
      {...useEventCard(event)}
      when={formatEventWhen(beginningOf(event), now, language, timeZone)}
      where={eventPlace(event)}
      onOpen={hasPage(page) ? () => navigate(page) : undefined}
    />
  )
})
