import type { Snowflake } from '@kelva/contract/records'
import { EmptyState, Icon } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { flattenEvents } from '../../../core/events/eventCaches'
import { useCommunityEvents } from '../../../core/events/events'
import { hasPage } from '../../../core/routes/pages'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData, SettingsBlock } from '../../../shell/settingsKit'
import type { SectionProps } from '../sections'
import { SettingsEventList } from './SettingsEventList'
import '@kelva/ui/components/Button/Button.css'
import '../lists.css'
import './events.css'

const PAGE_SIZES = { upcoming: 25, completed: 10, cancelled: 10 } as const

type Status = keyof typeof PAGE_SIZES

const useEvents = (communityId: Snowflake, status: Status) =>
  useCommunityEvents(communityId, status, false, true, undefined, PAGE_SIZES[status])

/** The community's future and past events. They are created and changed on pages of their own. */
export function EventsSection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  return (
    <>
      <div className="adm-toolbar">
        <p className="qv-t-body qv-c-2">{t('events.lead')}</p>
        {hasPage('/c/0/events') && (
          <Link to={`/c/${communityId}/events`} className="qv-btn qv-btn--secondary qv-btn--sm">
            <Icon name="calendar" size={16} />
            {t('events.openPage')}
          </Link>
        )}
      </div>
      <EventBlock communityId={communityId} status="upcoming" title={t('events.upcomingTitle')} rows={3}>
        <EmptyState
          kind="no-events"
          size={110}
          headingLevel={3}
          title={t('events.emptyUpcomingTitle')}
          description={t('events.emptyUpcomingDescription')}
        />
      </EventBlock>
      <EventBlock communityId={communityId} status="completed" title={t('events.pastTitle')} rows={2}>
        <p className="qv-t-sm qv-c-3 adm-events-none">{t('events.emptyPast')}</p>
      </EventBlock>
      <CancelledEvents communityId={communityId} />
    </>
  )
}

interface EventBlockProps extends SectionProps {
  status: Status
  title: string
  rows: number
  /** Shown instead of events while there are none. */
  children: ReactNode
}

function EventBlock({ communityId, status, title, rows, children }: EventBlockProps) {
  const { t } = useCommunitySettingsI18n()
  const query = useEvents(communityId, status)
  const id = `events-${status}`
  return (
    <SettingsBlock id={id} title={title}>
      <LoadedData query={query} rows={rows}>
        {(list) => {
          const events = flattenEvents(list)
          if (events.length === 0) return children
          return (
            <>
              <SettingsEventList events={events} labelledBy={`${id}-title`} />
              <LoadMore byPress query={query} label={t('states.loadMore')} />
            </>
          )
        }}
      </LoadedData>
    </SettingsBlock>
  )
}

/** Cancelled events are rare, so nothing is shown until there are some. */
function CancelledEvents({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const query = useEvents(communityId, 'cancelled')
  const events = flattenEvents(query.data)
  if (events.length === 0) return null
  return (
    <SettingsBlock
      id="events-cancelled"
      title={t('events.cancelledTitle')}
      description={t('events.cancelledDescription')}
    >
      <SettingsEventList events={events} labelledBy="events-cancelled-title" />
      <LoadMore byPress query={query} label={t('states.loadMore')} />
    </SettingsBlock>
  )
}
