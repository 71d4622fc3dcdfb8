import type { Snowflake } from '@kelva/contract/records'
import { Button } from '@kelva/ui'
import { useState } from 'react'
import { moderationKeys } from '../../moderation'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { BULK_STATUSES, type BulkStatus, changeReports } from './api'
import './reports.css'

interface BulkBarProps {
  selected: ReadonlySet<Snowflake>
  onClear: () => void
  /** Called after these reports have been changed. */
  onDone: (ids: ReadonlySet<Snowflake>) => void
}

/** The actions for all selected reports at once. The bar is below them, so that no row moves under the pointer. */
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
  const write = useStaffWrite()
  const label = t(`reports.bulk.${status}`)
  /** The sent reports. Events may remove some of them from the selection before the answer arrives. */
  const [sent, setSent] = useState<ReadonlySet<Snowflake> | null>(null)
  const { size: count } = sent ?? selected

  async function confirm(note: string) {
    setSent(selected)
    const change = () => changeReports([...selected], status, note)
    await write(change, {
      done: ({ updated, skipped }) =>
        [
          t('reports.bulkDone', { count: updated.length }),
          skipped.length > 0 && t('reports.bulkSkipped', { count: skipped.length }),
        ]
          .filter(Boolean)
          .join(' '),
      refresh: [moderationKeys.staffReportsAll],
    }).catch((error) => {
      setSent(null)
      throw error
    })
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
      // Colleagues may close the last selected report while the note is being written.
      canConfirm={count > 0}
      onConfirm={confirm}
      onClose={onClose}
    />
  )
}
