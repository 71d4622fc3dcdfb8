import type { ScheduledEvent } from '@kelva/contract/records'
import { Button, ConfirmDialog } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { deleteCommunityEvent, endCommunityEvent, startCommunityEvent } from '../../../core/events/events'
import { openEventModal } from '../../../core/frame/shellStores'
import { stillHere } from '../../../core/routes/stillHere'
import { useAction } from '../../../shell/parts/useAction'

interface ManageEventProps {
  event: ScheduledEvent
  onDeleted?: () => void
}

/** For those who may change the event. */
export function ManageEvent({ event, onDeleted }: ManageEventProps) {
  const { t } = useTranslation('events')
  const cache = useQueryClient()
  const starting = useAction()
  const ending = useAction()
  const deleting = useAction()
  const [isAsking, setIsAsking] = useState(false)
  const { id, status, name } = event

  function remove() {
    const isHere = stillHere()
    return deleting.run(() => deleteCommunityEvent(cache, event), {
      done: () => {
        if (isHere()) onDeleted?.()
        return t('detail.deleted')
      },
    })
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
            // The second half of a double click on the button that started it, which stood here before.
            if (clicks < 2) void ending.run(() => endCommunityEvent(cache, id), { done: t('detail.ended') })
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
