/*
 * Asks for a reason, requests the export for the filters it was given, and hands the returned text
 * to the browser as a download. One toast tells the outcome: an error if the browser cannot save,
 * otherwise what was saved.
 */
import type { PaymentFilters } from '@kelva/contract/staff/commerceRequests'
import { PAYMENT_EXPORT_MAX } from '@kelva/contract/staff/payments'
import { useToast } from '@kelva/ui'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { exportPayments } from './api'
import { downloadCsv } from './downloadCsv'

/** Saves the listed payments as a file. It contains names, so a reason is needed. */
export function PaymentExportDialog({ filters, onClose }: { filters: PaymentFilters; onClose: () => void }) {
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const write = useStaffWrite()

  async function save(reason: string) {
    // The server's answer alone is no success yet, so the toast waits for downloadCsv.
    const file = await write(() => exportPayments(filters, reason), { done: null })
    if (!downloadCsv(file)) return toast({ id: 'export', tone: 'error', title: t('errors.generic') })
    const { truncated, rows } = file
    // A cut export names the maximum instead of its row count, so the user learns that payments
    // may be left out.
    const title = truncated ? t('payments.truncated', { max: PAYMENT_EXPORT_MAX }) : t('payments.exported', { rows })
    toast({ id: 'export', tone: 'success', title })
  }

  return (
    <ReasonConfirmDialog
      title={t('payments.exportTitle')}
      description={t('payments.exportDescription', { max: PAYMENT_EXPORT_MAX })}
      confirmLabel={t('payments.export')}
      onConfirm={save}
      onClose={onClose}
    />
  )
}
