import { Button, EventCard, eventCoverImage } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { EVENT_CARD_TYPES, eventPath } from '../../../../core/events/eventLook'
import { formatEventWhen, formatZonedTime, useEventZone } from '../../../../core/events/eventTime'
import { useEventInterest } from '../../../../core/events/useEventInterest'
import { useInterestedPeople } from '../../../../core/events/useInterestedPeople'
import { useGatewayStore } from '../../../../core/realtime/store'
import type { ScheduledEvent } from '../../../../core/records'
import { useNow } from '../../../../core/texts/format'
import { useLanguage } from '../../../../core/texts/i18n'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'

const MINUTE_MS = 60_000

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

function HomeEventRow({ event }: { event: ScheduledEvent }) {
  const { t } = useTranslation(['community', 'events'])
  const navigate = useNavigate()
  const language = useLanguage()
  const zone = useEventZone()
  const now = useNow(MINUTE_MS)
  const changeInterest = useEventInterest()
  const { channelId, location, interestedCount } = event
  const channelName = useGatewayStore((state) => (channelId ? state.channels[channelId]?.name : null))
  const place = channelId ? channelName : location
  const isLive = event.status === 'ACTIVE'
  return (
    <EventCard
      variant="row"
      title={event.name}
      start={event.startsAt}
      when={
        isLive
          ? t('events:liveSince', { time: formatZonedTime(event.startedAt ?? event.startsAt, language, zone) })
          : formatEventWhen(event.startsAt, now, language, zone)
      }
      where={[place, t('home.interested', { count: interestedCount })].filter(Boolean).join(' · ')}
      cover={eventCoverImage(event)}
      type={EVENT_CARD_TYPES[event.type]}
      live={isLive}
      interested={useInterestedPeople(event)}
      interestedCount={interestedCount}
      going={event.me.interested}
      onToggleInterest={(interested) => void changeInterest(event, interested)}
      onOpen={() => navigate(eventPath(event))}
    />
  )
}
