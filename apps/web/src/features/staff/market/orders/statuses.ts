import type { OrderStatus } from '@kelva/contract/market'
import type { BadgeTone } from '@kelva/ui'

/** Every other status means that the order is in progress, or ended normally. */
export const ORDER_TONES: Partial<Record<OrderStatus, BadgeTone>> = { FULFILLED: 'success', FAILED: 'danger' }
