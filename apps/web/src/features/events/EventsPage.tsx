import type { Snowflake } from '@kelva/contract/records'
import { Topbar } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { NotificationBell } from '../../shell/NotificationBell'
import { EventBrowser } from './browser/EventBrowser'
import { useEventViews } from './browser/eventViews'
import { EventAside } from './EventAside'

/** The events of all communities that the user has joined. */
export function EventsPage() {
  const { t } = useTranslation('events')
  const [query, setQuery] = useSearchParams()
  const selectedId = query.get('event')

  const select = (eventId: Snowflake | null) => {
    if (eventId === selectedId) return
    const next = new URLSearchParams(query)
    if (eventId) next.set('event', eventId)
    else next.delete('event')
    setQuery(next)
  }
  const close = () => select(null)
  return (
    <>
      <main className="qv-panel qv-panel--content qv-main" aria-label={t('title')}>
        <Topbar icon="calendar" title={t('title')} description={t('lead')} actions={<NotificationBell />} />
        <EventBrowser {...useEventViews()} selectedId={selectedId} onSelect={({ id }) => select(id)} />
      </main>
      <EventAside eventId={selectedId} onClose={close} onDeleted={close} />
    </>
  )
}
