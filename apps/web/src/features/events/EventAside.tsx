import type { Snowflake } from '@kelva/contract/records'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ShellAside } from '../../shell/ShellAside'
import { EventDetail } from './detail/EventDetail'

interface EventAsideProps {
  /** Null shows nothing beside the page. */
  eventId: Snowflake | null
  onClose: () => void
  onDeleted: () => void
}

/** The chosen event beside a page of events. */
export function EventAside({ eventId, onClose, onDeleted }: EventAsideProps) {
  const { t } = useTranslation('events')
  // A sheet still shows the event while it closes.
  const [shownId, setShownId] = useState(eventId)
  if (eventId && eventId !== shownId) setShownId(eventId)
  return (
    <ShellAside
      open={eventId !== null}
      onOpenChange={(open) => !open && onClose()}
      label={t('detail.label')}
      minInline="desktop"
      ownHeader
      sheetSize="full"
      isInAddress
    >
      {shownId && <EventDetail key={shownId} eventId={shownId} onClose={onClose} onDeleted={onDeleted} />}
    </ShellAside>
  )
}
