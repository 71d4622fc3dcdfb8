import type { MarketOrder, OrderStatus } from '@kelva/contract/market'
import type { BadgeTone } from '@kelva/ui'

const ORDER_STATUS_TONES: Partial<Record<OrderStatus, BadgeTone>> = {
  PAYMENT_PENDING: 'warning',
  FULFILLED: 'success',
  FAILED: 'danger',
  REFUNDED: 'danger',
}

export const orderStatusTone = (status: OrderStatus): BadgeTone => ORDER_STATUS_TONES[status] ?? 'neutral'

/** The text keys of the sentences that explain the order's state; a reason may have details after its code. */
export function orderExplanation({ status, failureReason }: Pick<MarketOrder, 'status' | 'failureReason'>): string[] {
  const code = failureReason?.split(';')[0]
  return [`order.explain.${status}`, ...(code ? [`order.failure.${code}`] : [])]
}
