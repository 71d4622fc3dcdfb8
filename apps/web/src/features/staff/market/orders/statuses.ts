import type { OrderStatus } from '@kelva/contract/market'
import type { BadgeTone } from '@kelva/ui'

/** Every other status is on its way, or over without a word. */
export const ORDER_TONES: Partial<Record<OrderStatus, BadgeTone>> = { FULFILLED: 'success', FAILED: 'danger' }
