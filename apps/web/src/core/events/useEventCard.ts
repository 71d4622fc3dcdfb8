import type { ScheduledEvent } from '@kelva/contract/records'
import { type EventCardProps, eventCoverImage, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { useApiErrorText } from '../server/errorTexts'
import { useLanguage } from '../texts/i18n'
import { EVENT_CARD_TYPES } from './eventLook'
import { setEventInterest } from './events'
import { beginningOf, formatEventWhen, formatZonedTime, useEventZone } from './eventTime'
import { useInterestedPeople } from './useInterestedPeople'

/** Marks or unmarks the user's interest in an event, and says so when the server refuses. */
function useEventInterest() {
  const cache = useQueryClient()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  return (event: ScheduledEvent, interested: boolean) =>
    setEventInterest(cache, event, interested).catch(
      (error) => void toast({ id: `interest-${event.id}`, tone: 'error', title: errorText(error) }),
    )
}

/** The content and actions of an event's cards in every list. Each list formats time and place itself. */
export function useEventCard(event: ScheduledEvent) {
  const changeInterest = useEventInterest()
  return {
    title: event.name,
    start: beginningOf(event),
    timeZone: useEventZone(),
    cover: eventCoverImage(event),
    type: EVENT_CARD_TYPES[event.type],
    live: event.status === 'ACTIVE',
    interested: useInterestedPeople(event),
    interestedCount: event.interestedCount,
    going: event.me.interested,
    onToggleInterest: (interested) => void changeInterest(event, interested),
  } satisfies EventCardProps
}

/** Since when the event has been live, or when it begins. Needs the texts of `events`. */
export function useEventWhen(event: ScheduledEvent, now: number): string {
  const { t } = useTranslation('events')
  const language = useLanguage()
  const zone = useEventZone()
  const start = beginningOf(event)
  if (event.status !== 'ACTIVE') return formatEventWhen(start, now, language, zone)
  return t('liveSince', { time: formatZonedTime(start, language, zone) })
}
