import type { ScheduledEvent } from '@kelva/contract/records'
import { Button, ConfirmDialog, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { deleteCommunityEvent, endCommunityEvent, startCommunityEvent } from '../../../core/events/events'
import { openEventModal } from '../../../core/frame/shellStores'
import { stillHere } from '../../../core/routes/stillHere'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useEventAction } from './useEventAction'

interface ManageEventProps {
  event: ScheduledEvent
  onDeleted?: () => void
}

/** For those who may change the event. */
export function ManageEvent({ event, onDeleted }: ManageEventProps) {
  const { t } = useTranslation('events')
  const cache = useQueryClient()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const { running, run } = useEventAction<'start' | 'end'>()
  const [isAsking, setIsAsking] = useState(false)
  const { id, status, name } = event

  async function remove() {
    const isHere = stillHere()
    try {
      await deleteCommunityEvent(cache, event)
      toast({ id: 'ev-deleted', tone: 'success', title: t('detail.deleted') })
      if (isHere()) onDeleted?.()
    } catch (error) {
      toast({ tone: 'error', title: errorText(error) })
    }
  }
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
          loading={running === 'start'}
          onClick={() => void run('start', () => startCommunityEvent(cache, id), t('detail.started'))}
        >
          {t('detail.start')}
        </Button>
      )}
      {status === 'ACTIVE' && (
        <Button
          size="sm"
          variant="secondary"
          loading={running === 'end'}
          onClick={({ detail: clicks }) => {
            // The second half of a double click on the button that started it, which stood here before.
            if (clicks < 2) void run('end', () => endCommunityEvent(cache, id), t('detail.ended'))
          }}
        >
          {t('detail.end')}
        </Button>
      )}
      <Button size="sm" variant="danger-ghost" icon="delete" onClick={() => setIsAsking(true)}>
        {t('detail.delete')}
      </Button>
      <ConfirmDialog
        open={isAsking}
        onOpenChange={setIsAsking}
        destructive
        title={t('detail.deleteTitle')}
        description={t('detail.deleteBody', { name })}
        confirmLabel={t('detail.delete')}
        onConfirm={remove}
      />
    </section>
  )
}
