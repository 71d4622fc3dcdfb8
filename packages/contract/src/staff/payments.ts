/** What people pay in lira, as the staff follow it. No card ever reaches the platform. */

import type { OrderStatus } from '../market'
import type { IsoTime, Snowflake } from '../records'
import type { StaffPage, StaffPerson } from './governance'
import type { BothLanguages } from './settings'

/** Those that an order in lira can have. */
export const PAYMENT_STATUSES = [
  'CREATED',
  'PAYMENT_PENDING',
  'PAID',
  'FULFILLING',
  'FULFILLED',
  'FAILED',
  'REFUNDED',
  'CANCELLED',
] as const satisfies OrderStatus[]

export const PAYMENT_PROVIDERS = ['paytr', 'iyzico', 'mock'] as const

/** The most payments that one file holds. */
export const PAYMENT_EXPORT_MAX = 5000

export interface StaffPayment {
  /** The order's id. */
  id: Snowflake
  status: OrderStatus
  provider: string | null
  /** The numbers that the provider gave the payment, the transaction and the refund. */
  providerRef: string | null
  providerTxn: string | null
  refundRef: string | null
  amountKurus: number
  items: { name: BothLanguages; qty: number }[]
  buyer: StaffPerson | null
  /** Whether the buyer has looked at the code; null where there is none. */
  codesViewed: boolean | null
  failureReason: string | null
  canRefund: boolean
  canCancel: boolean
  createdAt: IsoTime
}

export interface PaymentListPage extends StaffPage<StaffPayment> {
  /** Over all that match the filters. `attention` counts refunds that failed and codes that are late. */
  totals: { count: number; paidKurus: number; refundedKurus: number; attention: number }
  sales: { open: boolean; provider: string | null; mock: boolean; live: boolean }
}

export interface PaymentExport {
  csv: string
  filename: string
  rows: number
  /** There were more than one file holds. */
  truncated: boolean
}
