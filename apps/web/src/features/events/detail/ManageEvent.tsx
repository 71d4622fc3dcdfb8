/*
 * Offers the changes that an event's status allows: edit, start, end and delete. Start and end are
 * sent directly and report through their own action state, while deletion first asks in a dialog.
 * Which buttons appear follows from the status in the event given by the parent, so a start that
 * succeeds swaps the start button for the end button once the new record arrives.
 */
import type { ScheduledEvent } from '@kelva/contract/records'
import { Button, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { deleteCommunityEvent, endCommunityEvent, startCommunityEvent } from '../../../core/events/events'
import { openEventModal } from '../../../core/frame/shellStores'
import { stillHere } from '../../../core/routes/stillHere'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { useAction } from '../../../shell/parts/useAction'

interface ManageEventProps {
  event: ScheduledEvent
  onDeleted?: () => void
}

/** For those who may change the event. */
export function ManageEvent({ event, onDeleted }: ManageEventProps) {
  const { t } = useTranslation('events')
  const cache = useQueryClient()
  const { toast } = useToast()
  // Separate states, so that the busy sign of one button does not show on the other.
  const starting = useAction()
  const ending = useAction()
  const [isAsking, setIsAsking] = useState(false)
  const { id, status, name } = event

  async function remove() {
    // Must be taken before the wait, because it marks the place that the later check compares
    // with.
    const isHere = stillHere()
    // If this rejects, neither the success message nor onDeleted follows, and the error goes on to
    // the dialog that called.
    await deleteCommunityEvent(cache, event)
    toast({ tone: 'success', title: t('detail.deleted') })
    if (isHere()) onDeleted?.()
  }
  // A press by keyboard reports a click count of 0, which is below 2, so the end button works
  // without a mouse too.
  return (
    <section className="event-manage" aria-label={t('detail.manage')}>
      {status !== 'COMPLETED' && (
        <Button size="sm" variant="secondary" icon="edit" onClick={() => openEventModal({ kind: 'edit', event })}>
          {t('detail.edit')}
        </Button>
      )}
      {status === 'SCHEDULED' && (
        <Button
          size="sm"
          variant="secondary"
          loading={starting.isBusy}
          onClick={() => void starting.run(() => startCommunityEvent(cache, id), { done: t('detail.started') })}
        >
          {t('detail.start')}
        </Button>
      )}
      {status === 'ACTIVE' && (
        <Button
          size="sm"
          variant="secondary"
          loading={ending.isBusy}
          onClick={({ detail: clicks }) => {
            // Ignores the second click of a double click on the start button, which was in this place.
            if (clicks < 2) void ending.run(() => endCommunityEvent(cache, id), { done: t('detail.ended') })
          }}
        >
          {t('detail.end')}
        </Button>
      )}
      <Button size="sm" variant="danger-ghost" icon="delete" onClick={() => setIsAsking(true)}>
        {t('detail.delete')}
      </Button>
      {isAsking && (
        <AsyncConfirmDialog
          destructive
          title={t('detail.deleteTitle')}
          description={t('detail.deleteBody', { name })}
          confirmLabel={t('detail.delete')}
          onConfirm={remove}
          onClose={() => setIsAsking(false)}
        />
      )}
    </section>
  )
}
