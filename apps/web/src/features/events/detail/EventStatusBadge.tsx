/*
 * Turns an event's status into a coloured, translated badge; a status without an entry in the
 * table, such as SCHEDULED, gives no tone and so draws nothing.
 */
import type { ScheduledEvent } from '@kelva/contract/records'
import { Badge, type BadgeTone } from '@kelva/ui'
import { useTranslation } from 'react-i18next'

/** A future event needs no badge. */
const TONES: Partial<Record<ScheduledEvent['status'], BadgeTone>> = {
  ACTIVE: 'live',
  COMPLETED: 'neutral',
  CANCELED: 'danger',
}

export function EventStatusBadge({ event: { status } }: { event: Pick<ScheduledEvent, 'status'> }) {
  const { t } = useTranslation('events')
  const tone = TONES[status]
  return tone && <Badge tone={tone}>{t(`status.${status}`)}</Badge>
}
