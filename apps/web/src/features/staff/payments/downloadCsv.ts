import type { PaymentExport } from '@kelva/contract/staff/payments'

/** Saves the file; false where the browser cannot. */
export function downloadCsv({ csv, filename }: Pick<PaymentExport, 'csv' | 'filename'>): boolean {
  if (typeof URL.createObjectURL !== 'function') return false
  const address = URL.createObjectURL(new Blob([csv], { type: 'text/csv;charset=utf-8' }))
  const link = document.createElement('a')
  link.href = address
  link.download = filename
  document.body.append(link)
  link.click()
  link.remove()
  // Some browsers read the file a moment after the click.
  setTimeout(() => URL.revokeObjectURL(address), 1000)
  return true
}
