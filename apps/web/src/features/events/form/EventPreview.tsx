/*
 * Shows the draft as the card that members will get, and renews it as the draft or the clock
 * changes. Nothing is stored here: the start, the place and the cover are derived from the form on
 * each render.
 */
import { joinFacts } from '@kelva/shared/writingDirection'
import { EventCard, eventCoverImage } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { EVENT_CARD_TYPES } from '../../../core/events/eventLook'
import { formatEventWhen, parseZonedLocal } from '../../../core/events/eventTime'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNow } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import type { EventForm } from './useEventForm'

const CLOCK_MS = 60_000

/**
 * The card is inert, so its interest button needs a handler that does nothing.
 */
const nothing = () => {}

/** The event as members will see it. */
export function EventPreview({ form: { draft, event, options, communityId, zone } }: { form: EventForm }) {
  const { t } = useTranslation('events')
  const language = useLanguage()
  const now = useNow(CLOCK_MS)
  const community = useGatewayStore((state) => state.communities[communityId]?.name)
  // Null while the field holds no valid time: the card then shows a dash, and now merely fills its
  // start.
  const start = parseZonedLocal(draft.start, zone)
  const channel = options.find(({ id }) => id === draft.channelId)?.name
  const place = draft.type === 'EXTERNAL' ? draft.location.trim() : channel
  // A new cover in the draft goes before this one. Removing the saved cover drops its URL but
  // keeps coverArt for eventCoverImage.
  const keptCover = { coverUrl: draft.removeCover ? null : event?.coverUrl, coverArt: event?.coverArt }
  return (
    <section className="event-preview" aria-label={t('form.preview')}>
      <div className="qv-t-label qv-c-3">{t('form.preview')}</div>
      {/* Only for viewing. */}
      <div inert>
        <EventCard
          title={draft.name.trim() || t('form.namePlaceholder')}
          start={start ?? now}
          timeZone={zone}
          when={start ? formatEventWhen(start, now, language, zone) : '—'}
          where={joinFacts(community, place)}
          cover={draft.cover ? { src: draft.cover.preview, art: null } : eventCoverImage(keptCover)}
          type={EVENT_CARD_TYPES[draft.type]}
          interestedCount={0}
          onToggleInterest={nothing}
        />
      </div>
      <p className="qv-t-caption qv-c-3">{t('form.notifyPreview')}</p>
    </section>
  )
}
