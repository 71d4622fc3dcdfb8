/*
 * Shows the events of the joined communities, with the open one named by the `event` parameter of
 * the address. Selecting writes that parameter, and the browser and the aside both read it back,
 * so a reload opens the same event.
 */
import { Topbar } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useAddress } from '../../core/routes/useAddress'
import { NotificationBell } from '../../shell/NotificationBell'
import { EventBrowser } from './browser/EventBrowser'
import { useEventViews } from './browser/eventViews'
import { EventAside } from './EventAside'

/** The events of all communities that the user has joined. */
export function EventsPage() {
  const { t } = useTranslation('events')
  const [address, changes] = useAddress()
  const selectedId = address.get('event')
  // Serves deletion too, since a deleted event must leave the address.
  const close = () => changes.close('event')
  return (
    <>
      <main className="qv-panel qv-panel--content qv-main" aria-label={t('title')}>
        <Topbar icon="calendar" title={t('title')} description={t('lead')} actions={<NotificationBell />} />
        <EventBrowser {...useEventViews()} selectedId={selectedId} onSelect={({ id }) => changes.open({ event: id })} />
      </main>
      <EventAside eventId={selectedId} onClose={close} onDeleted={close} />
    </>
  )
}
