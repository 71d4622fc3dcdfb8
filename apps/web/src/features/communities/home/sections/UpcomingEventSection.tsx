/*
 * Shows the next event of a community as a card, with a button that leads to all its events. The
 * section passes the event from the page data to a row component, which adds live details such as
 * the channel's name and the current time. Clicking the card opens the event's own page.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import type { ScheduledEvent } from '@kelva/contract/records'
import { joinFacts } from '@kelva/shared/writingDirection'
import { Button, EventCard } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { eventPath } from '../../../../core/events/eventLook'
import { useEventCard, useEventWhen } from '../../../../core/events/useEventCard'
import { useGatewayStore } from '../../../../core/realtime/store'
import { useNow } from '../../../../core/texts/format'
import { recordRow } from '../../../../shell/parts/recordRow'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'

export function UpcomingEventSection({ home, communityId }: HomeSectionProps) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  return (
    <HomeSectionFrame
      title={t('home.upcoming')}
      action={
        <Button
          variant="ghost"
          size="sm"
          iconRight="chevron-right"
          onClick={() => navigate(`/c/${communityId}/events`)}
        >
          {t('home.events')}
        </Button>
      }
      emptyText={t('home.noEvents')}
    >
      {home.upcomingEvent && <HomeEventRow event={home.upcomingEvent} />}
    </HomeSectionFrame>
  )
}

/**
 * The row is a component of its own because its hooks need an event, and the section may have
 * none.
 */
const HomeEventRow = recordRow(function HomeEventRow({ event }: { event: ScheduledEvent }) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  const now = useNow(MINUTE_MS)
  const { channelId, location, interestedCount } = event
  // Null for an event without a channel, undefined while the store does not know the channel.
  const channelName = useGatewayStore((state) => (channelId ? state.channels[channelId]?.name : null))
  // An event in a channel does not fall back to its location, even if the channel's name is
  // unknown.
  const place = channelId ? channelName : location
  // Two hooks are called among these props, so no early return may be put before this point.
  return (
    <EventCard
      {...useEventCard(event)}
      variant="row"
      when={useEventWhen(event, now)}
      where={joinFacts(place, t('home.interested', { count: interestedCount }))}
      onOpen={() => navigate(eventPath(event))}
    />
  )
})
