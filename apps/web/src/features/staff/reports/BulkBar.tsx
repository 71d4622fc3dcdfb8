import type { Snowflake } from '@kelva/contract/records'
import { Button, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { moderationKeys } from '../../moderation'
import { invalidateStaffQueries, ReasonConfirmDialog, useStaffI18n } from '../kit'
import { BULK_STATUSES, type BulkStatus, changeReports } from './api'
import './reports.css'

interface BulkBarProps {
  selected: ReadonlySet<Snowflake>
  onClear: () => void
  /** They have been changed. */
  onDone: (ids: ReadonlySet<Snowflake>) => void
}

/** What can be done to all selected reports at once. It stands below them, so that no row moves under the pointer. */
export function BulkBar({ selected, onClear, onDone }: BulkBarProps) {
  const { t } = useStaffI18n()
  const [status, setStatus] = useState<BulkStatus | null>(null)
  const count = selected.size
  return (
    <>
      {count > 0 && (
        <section aria-label={t('reports.bulkLabel')} data-testid="staff-bulk" className="staff-bulk">
          <span role="status" className="qv-t-label">
            {t('reports.selected', { count })}
          </span>
          {BULK_STATUSES.map((value) => (
            <Button
              key={value}
              size="sm"
              variant="secondary"
              data-testid={value === 'DISMISSED' ? 'staff-bulk-dismiss' : undefined}
              onClick={() => setStatus(value)}
            >
              {t(`reports.bulk.${value}`)}
            </Button>
          ))}
          <Button size="sm" variant="ghost" onClick={onClear}>
            {t('reports.clearSelection')}
          </Button>
        </section>
      )}
      {status && (
        <BulkReportStatusDialog status={status} selected={selected} onDone={onDone} onClose={() => setStatus(null)} />
      )}
    </>
  )
}

interface BulkReportStatusDialogProps extends Pick<BulkBarProps, 'selected' | 'onDone'> {
  status: BulkStatus
  onClose: () => void
}

function BulkReportStatusDialog({ status, selected, onDone, onClose }: BulkReportStatusDialogProps) {
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const cache = useQueryClient()
  const label = t(`reports.bulk.${status}`)
  /** On their way. The gateway may tell of the first closed ones before the answer is there. */
  const [sent, setSent] = useState<ReadonlySet<Snowflake> | null>(null)
  const { size: count } = sent ?? selected

  function refresh() {
    void cache.invalidateQueries({ queryKey: moderationKeys.staffReportsAll })
    invalidateStaffQueries(cache)
  }

  async function confirm(note: string) {
    setSent(selected)
    const { updated, skipped } = await changeReports([...selected], status, note)
      .catch((error) => {
        setSent(null)
        throw error
      })
      // After a failure too: the change may have been made and its answer got lost.
      .finally(refresh)
    const parts = [t('reports.bulkDone', { count: updated.length })]
    if (skipped.length > 0) parts.push(t('reports.bulkSkipped', { count: skipped.length }))
    toast({ tone: 'success', title: parts.join(' ') })
    onDone(selected)
  }

  return (
    <ReasonConfirmDialog
      title={t('reports.bulkTitle', { count, status: label })}
      description={t('reports.bulkDescription')}
      confirmLabel={label}
      reasonOptional
      reasonLabel={t('reports.bulkNote')}
      reasonHelp={t('reports.bulkNoteHelp')}
      // Colleagues may close the last of them while the note is being written.
      canConfirm={count > 0}
      onConfirm={confirm}
      onClose={onClose}
    />
  )
}
