/*
 * Shows how many people are interested in an event, with a stack of faces that a button replaces
 * by the full list. The count in the event record decides whether there is anything to show. The
 * list has its own paged query, which lives in InterestedList and therefore starts only when that
 * is drawn.
 */
import type { ScheduledEvent } from '@kelva/contract/records'
import { Avatar, AvatarStack, Button, Skeleton } from '@kelva/ui'
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useEventInterestedUsers } from '../../../core/events/events'
import { useInterestedPeople } from '../../../core/events/useInterestedPeople'
import { toBasicPersonView } from '../../../core/realtime/views'
import { LoadMore } from '../../../shell/parts/LoadMore'

const SHOWN_FACES = 5
const MOST_SKELETONS = 4

/** The interested people: a few faces, and everybody on request. */
export function InterestedPeople({ event }: { event: ScheduledEvent }) {
  const { t } = useTranslation('events')
  const titleId = useId()
  // Nothing sets this back to false, so an opened list stays open for as long as this component is
  // mounted.
  const [isOpen, setIsOpen] = useState(false)
  const { interestedCount } = event
  const faces = useInterestedPeople(event)
  return (
    <section className="event-interested" aria-labelledby={titleId}>
      <h3 id={titleId} className="qv-t-label">
        {t('detail.interestedTitle', { count: interestedCount })}
      </h3>
      {interestedCount === 0 ? (
        <p className="qv-t-sm qv-c-3">{t('detail.noInterested')}</p>
      ) : isOpen ? (
        <InterestedList event={event} labelledBy={titleId} />
      ) : (
        <div className="event-faces">
          <AvatarStack people={faces} size={26} max={SHOWN_FACES} />
          <Button size="sm" variant="ghost" onClick={() => setIsOpen(true)}>
            {t('detail.showInterested')}
          </Button>
        </div>
      )}
    </section>
  )
}

function InterestedList({ event, labelledBy }: { event: ScheduledEvent; labelledBy: string }) {
  const { t } = useTranslation('events')
  const query = useEventInterestedUsers(event.id)
  // Undefined until the first page arrives, which keeps loading apart from a list that is loaded
  // but empty.
  const people = query.data?.pages.flatMap(({ users }) => users)
  // The retry button replaces the list only if nothing was loaded. When a later page fails, the
  // people already shown stay.
  if (!people && query.error && !query.isFetching) {
    return (
      <Button size="sm" variant="secondary" icon="refresh" onClick={() => void query.refetch()}>
        {t('retry')}
      </Button>
    )
  }
  // The placeholders follow the known count up to the limit: 2 interested people give 2 rows, 30
  // give 4.
  return (
    <>
      <ul className="event-people" aria-labelledby={labelledBy} aria-busy={!people}>
        {people
          ? people.map(({ user, nickname }) => (
              <li key={user.id}>
                <Avatar person={toBasicPersonView(user)} size={28} decorative />
                <span className="qv-truncate">{nickname ?? user.displayName}</span>
              </li>
            ))
          : Array.from({ length: Math.min(event.interestedCount, MOST_SKELETONS) }, (_, index) => (
              <li key={index}>
                <Skeleton circle w={28} h={28} />
                <Skeleton w="50%" h={14} />
              </li>
            ))}
      </ul>
      <LoadMore byPress query={query} label={t('detail.more')} />
    </>
  )
}
