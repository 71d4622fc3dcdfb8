/**
 * The keys of orders that were sent and got no answer, so it is unknown whether they exist. If the user orders the same
 * item again, after a reload or in a new dialog, the same key is sent, and the server returns the order that it may
 * have created for it.
 */

import type { Snowflake } from '@kelva/contract/records'
import { useSessionStore } from '../../../core/account/session'
import { readStoredJson, writeStoredJson } from '../../../core/host/storage'
import type { PaymentMethod } from '../api'

const STORAGE_KEY = 'kelva.unansweredOrders'
/** After this time, a new order is meant. */
const KEPT_MS = 24 * 60 * 60_000

type UnansweredOrders = Record<string, { key: string; sentAt: number }>

const nameOf = (itemId: Snowflake, method: PaymentMethod) =>
  [useSessionStore.getState().me?.id, itemId, method].join(' ')

/** Keys that could not be stored; they last as long as the page. */
let unstored: UnansweredOrders | null = null

function readUnanswered(): UnansweredOrders {
  const stored = unstored ?? readStoredJson<UnansweredOrders>(STORAGE_KEY, {})
  return Object.fromEntries(Object.entries(stored).filter(([, order]) => Date.now() - order?.sentAt < KEPT_MS))
}

function writeUnanswered(orders: UnansweredOrders): void {
  unstored = writeStoredJson(STORAGE_KEY, orders) ? null : orders
}

export const unansweredKey = (itemId: Snowflake, method: PaymentMethod): string | undefined =>
  readUnanswered()[nameOf(itemId, method)]?.key

export function keepUntilAnswered(itemId: Snowflake, method: PaymentMethod, key: string): void {
  writeUnanswered({ ...readUnanswered(), [nameOf(itemId, method)]: { key, sentAt: Date.now() } })
}

export function forgetAnswered(itemId: Snowflake, method: PaymentMethod): void {
  const { [nameOf(itemId, method)]: _, ...others } = readUnanswered()
  writeUnanswered(others)
}
