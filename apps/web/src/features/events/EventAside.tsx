import { useTranslation } from 'react-i18next'
import type { Snowflake } from '../../core/records'
import { ShellAside } from '../../shell/ShellAside'
import { EventDetail } from './detail/EventDetail'

interface EventAsideProps {
  /** Nothing stands beside the page without it. */
  eventId: Snowflake | null
  onClose: () => void
  onDeleted: () => void
}

/** The chosen event beside a page of events. */
export function EventAside({ eventId, onClose, onDeleted }: EventAsideProps) {
  const { t } = useTranslation('events')
  return (
    <ShellAside
      open={eventId !== null}
      onOpenChange={(open) => !open && onClose()}
      label={t('detail.label')}
      ownHeader
      sheetSize="full"
    >
      {eventId && <EventDetail key={eventId} eventId={eventId} onClose={onClose} onDeleted={onDeleted} />}
    </ShellAside>
  )
}
