/** The payments in lira, and the staff's decisions about them. */

import type { Snowflake } from '@kelva/contract/records'
import type { PaymentFilters } from '@kelva/contract/staff/commerceRequests'
import type { PaymentExport, PaymentListPage } from '@kelva/contract/staff/payments'
import { api, path } from '../../../core/server/api'
import { useStaffPages } from '../kit'

const REFRESH_MS = 60_000

/**
 * Prefix of the key of each payment list, whatever its filters. Query keys match by prefix, so
 * refreshing this one covers them all.
 */
export const paymentsKey = ['staff', 'payments'] as const

export const usePayments = (filters: PaymentFilters) =>
  useStaffPages<PaymentListPage>({
    queryKey: [...paymentsKey, filters],
    path: '/staff/payments',
    query: filters,
    refetchInterval: REFRESH_MS,
  })

/** The newest state of a payment. Lists may be a minute old. */
export async function readPayment(id: Snowflake) {
  // The id is sent as the ref filter, and only an item with exactly this id counts. Without one
  // the result is undefined, which callers must handle.
  const { items } = await api.get<PaymentListPage>('/staff/payments', { query: { ref: id } })
  return items.find((payment) => payment.id === id)
}

/**
 * A resolved request is not yet a refund: the caller has to compare outcome with 'refunded'.
 */
export const refundPayment = (id: Snowflake, reason: string) =>
  api.post<{ outcome: string }>(path`/staff/payments/${id}/refund`, { reason })

export const cancelPayment = (id: Snowflake, reason: string) => api.post(path`/staff/payments/${id}/cancel`, { reason })

export const exportPayments = (filters: PaymentFilters, reason: string) =>
  api.post<PaymentExport>('/staff/payments/export', { ...filters, reason })
