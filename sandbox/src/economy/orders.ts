/** Orders of the market: their prices, their progress by the platform's clock, and the refund when they fail. */

import { MINUTE_MS, SECOND_MS } from '@kelva/contract/durations'
import { MARKET_TERMS_VERSION, type OrderStatus } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import { newSecret } from '../passwords'
import type { Platform } from '../platform'
import { conflict, Refusal, unknown } from '../refusals'
import { activePayments } from '../staff/integrations'
import type { Account } from '../state'
import { liraBlock, zelBlock } from './availability'
import { newCode } from './sampleShop'
import type { OrderState, ShopItem } from './state'

/** How long an order stays in a status before it moves on by itself. */
const STAYS_MS: Partial<Record<OrderStatus, number>> = {
  PAYMENT_PENDING: 10 * MINUTE_MS,
  PAID: SECOND_MS,
  ZEL_RESERVED: SECOND_MS,
  FULFILLING: 2 * SECOND_MS,
}

/**
 * Statuses in which a lira order has been paid for. `MANUAL_REVIEW` and `ZEL_RESERVED` are left
 * out because only ZEL orders get there.
 */
const REFUNDABLE: ReadonlySet<OrderStatus> = new Set(['PAID', 'FULFILLING', 'FULFILLED'])

/**
 * Sets a paid order whose refund was refused apart from other failures, such as an expired
 * payment, where no lira came in.
 */
const REFUND_FAILED = 'refund-failed'

/** Whether there is money to give back; a refund that failed can be tried again. */
export const canRefund = ({ method, status, failureReason }: OrderState): boolean =>
  method === 'try' && (REFUNDABLE.has(status) || (status === 'FAILED' && failureReason === REFUND_FAILED))

/** The payment's numbers in the provider's records. */
export const paymentNumbers = (orderId: Snowflake) => ({ ref: `P${orderId.slice(-9)}`, txn: `T${orderId.slice(-9)}` })

export type OrderDecision = 'approve' | 'reject' | 'refund' | 'cancel'

export interface OrderRequest {
  itemId: Snowflake
  paymentMethod: 'zel' | 'try'
  termsVersion?: string
}

/**
 * Lira orders go from `PAYMENT_PENDING` through `PAID` and `FULFILLING` to `FULFILLED`. Codes
 * bought for ZEL start at `ZEL_RESERVED` or `MANUAL_REVIEW` and join them at `FULFILLING`; other
 * items are fulfilled as soon as they are bought. `keepTime` makes the steps that depend on the
 * clock, while `paymentAnswered`, `decide` and `refund` make those that depend on an answer.
 */
export class Orders {
  constructor(private readonly platform: Platform) {}

  private get state() {
    return this.platform.world.economy
  }

  find(orderId: Snowflake, userId: Snowflake): OrderState {
    const order = this.state.orders.get(orderId)
    // An order of somebody else gets the same refusal as one that does not exist, so the answer
    // does not give it away.
    if (order?.userId !== userId) throw unknown('ORDER')
    return order
  }

  /** The same key asks for the same order, however often it comes. */
  place(account: Account, { itemId, paymentMethod: method, termsVersion }: OrderRequest, key: string): OrderState {
    const purse = this.state.purseOf(account.user.id)
    // Keys are kept per purse, so two people can use the same one. This comes before the checks
    // below: a repeated request gets its order back even if the item has sold out since.
    const known = this.state.orders.get(purse.orderKeys.get(key) ?? '')
    if (known) {
      if (known.itemId === itemId && known.method === method) return known
      throw conflict('Bu anahtarla başka bir sipariş verilmiş.', 'KEY_REUSED')
    }
    const item = this.state.items.get(itemId)
    if (!item) throw unknown('PRODUCT')
    if (method === 'try' && termsVersion !== MARKET_TERMS_VERSION) {
      throw conflict('Satış metinleri güncellendi.', 'TERMS_CHANGED')
    }
    const { world } = this.platform
    // Has to come before the order is made, as `payWithZel` counts on a balance that was checked
    // here.
    const block = (method === 'zel' ? zelBlock : liraBlock)(world, item, { account, purse })
    if (block) throw new Refusal(409, 'MARKET_BLOCKED', 'Bu ürün şu an alınamıyor.', { details: { ...block } })

    const order = method === 'zel' ? this.payWithZel(account, item) : this.awaitPayment(account, item, termsVersion)
    // Stored only once there is an order, so a refused request can be sent again with the same
    // key.
    purse.orderKeys.set(key, order.id)
    return order
  }

  /**
   * Fills in the values of an order for which nothing has happened yet. `fields` is spread last
   * and wins over them.
   */
  private open(account: Account, item: ShopItem, fields: Pick<OrderState, 'status' | 'method'> & Partial<OrderState>) {
    const now = this.platform.now()
    const order: OrderState = {
      id: this.platform.world.newId(),
      userId: account.user.id,
      itemId: item.id,
      since: now,
      totalZel: null,
      totalTryKurus: null,
      termsVersion: null,
      paid: [],
      payment: null,
      paymentToken: null,
      failureReason: null,
      invoiceStatus: 'N_A',
      deliveries: [],
      createdAt: now,
      ...fields,
    }
    this.state.orders.set(order.id, order)
    return order
  }

  private payWithZel(account: Account, item: ShopItem): OrderState {
    const purse = this.state.purseOf(account.user.id)
    const totalZel = item.priceZel ?? 0
    // What was taken is kept in the order's `paid`, from where `fail` can give it back.
    const paid = purse.wallet.take('SPEND', totalZel, this.platform.now())
    if (!paid) throw new Error('the balance was checked before')
    this.platform.economy.walletChanged(account.user.id)
    // A code is only paid for here and handed out later by `deliver`; any other item belongs to
    // the buyer at once.
    if (item.kind === 'EPIN') {
      // `ZEL_RESERVED` moves on after a second. `MANUAL_REVIEW` has no entry in `STAYS_MS`, so it
      // waits for `decide`.
      const status = this.hadCodeForZel(account.user.id) ? 'ZEL_RESERVED' : 'MANUAL_REVIEW'
      return this.open(account, item, { status, method: 'zel', totalZel, paid })
    }
    purse.owned.add(item.id)
    // A stock of null is not counted.
    if (item.stock !== null) item.stock -= 1
    return this.open(account, item, { status: 'FULFILLED', method: 'zel', totalZel, paid })
  }

  /** The first code that somebody buys for ZEL is looked at by a person. */
  private hadCodeForZel(userId: Snowflake): boolean {
    // Only a delivered code counts. A second order placed while the first is still under review is
    // therefore reviewed too.
    return [...this.state.orders.values()].some(
      (order) => order.userId === userId && order.method === 'zel' && order.deliveries.length > 0,
    )
  }

  /**
   * The payment's numbers stay null until `paymentAnswered` fills them in; the token is what
   * `byPaymentToken` finds the order by.
   */
  private awaitPayment(account: Account, item: ShopItem, termsVersion: string | null = null): OrderState {
    return this.open(account, item, {
      status: 'PAYMENT_PENDING',
      method: 'try',
      totalTryKurus: item.priceTryKurus,
      termsVersion,
      payment: {
        provider: activePayments(this.platform.world)?.provider ?? null,
        ref: null,
        txn: null,
        refundRef: null,
      },
      paymentToken: newSecret(),
    })
  }

  // ── Payment and review ──────────────────────────────────────────────────────────────────────────────────────────

  byPaymentToken(token: string): OrderState | undefined {
    return [...this.state.orders.values()].find(({ paymentToken }) => paymentToken === token)
  }

  /** Only the first answer counts: an order that no longer waits stays as it is. */
  paymentAnswered(order: OrderState, isPaid: boolean) {
    if (order.status !== 'PAYMENT_PENDING') return
    if (!isPaid) return this.fail(order, 'payment-failed')
    // `payment` cannot be null here, since only `awaitPayment` opens orders in this status. An id
    // that ends in 123456789 gives P123456789 and T123456789.
    order.payment = { ...order.payment!, ...paymentNumbers(order.id) }
    // `deliver` turns this into `ISSUED`; a failure or a refund before that sets it back to `N_A`.
    order.invoiceStatus = 'PENDING'
    this.move(order, 'PAID')
  }

  /** What the platform's staff decides; whatever does not fit the order's status changes nothing. */
  decide(order: OrderState, decision: OrderDecision) {
    const { status } = order
    // The code does not come at once: `keepTime` delivers it when the two seconds of `FULFILLING`
    // are over.
    if (status === 'MANUAL_REVIEW' && decision === 'approve') this.move(order, 'FULFILLING')
    if (status === 'MANUAL_REVIEW' && decision === 'reject') this.fail(order, 'review-rejected')
    if (status === 'PAYMENT_PENDING' && decision === 'cancel') this.move(order, 'CANCELLED')
    if (decision === 'refund' && canRefund(order)) this.refund(order)
  }

  /** Money goes back to the card, and a code that nobody has seen yet stays unseen. False when the provider refuses. */
  refund(order: OrderState): boolean {
    if (!this.giveBackLira(order, null)) return false
    // Codes that have been viewed stay with the order.
    order.deliveries = order.deliveries.filter(({ viewed }) => viewed)
    if (order.invoiceStatus === 'PENDING') order.invoiceStatus = 'N_A'
    this.tell(order)
    return true
  }

  /** Where the provider refuses, the staff see an order that failed and can try again. */
  private giveBackLira(order: OrderState, reason: string | null, at?: number): boolean {
    const isRefused = this.state.refusesRefunds
    // Set on both ways: `canRefund` looks for this value later, and a retry that succeeds replaces
    // it with the reason given, or null.
    order.failureReason = isRefused ? REFUND_FAILED : reason
    if (!isRefused) order.payment = { ...order.payment!, refundRef: `R${order.id.slice(-9)}` }
    this.move(order, isRefused ? 'FAILED' : 'REFUNDED', at)
    return !isRefused
  }

  // ── The course of an order ──────────────────────────────────────────────────────────────────────────────────────

  keepTime() {
    const now = this.platform.now()
    for (const order of this.state.orders.values()) {
      // Goes on until nothing is due, and dates each step by when it was due instead of by now. An
      // order paid at second 0 is due at 1 and again at 3, so a single call at second 10 takes it
      // through both steps. Statuses without a limit are due at infinity, which ends the loop.
      for (let due = dueAt(order); due <= now; due = dueAt(order)) this.goOn(order, due)
    }
  }

  /**
   * The last branch is for `PAID` and `ZEL_RESERVED`, the other two statuses with a limited stay.
   */
  private goOn(order: OrderState, at: number) {
    if (order.status === 'PAYMENT_PENDING') this.fail(order, 'payment-expired', at)
    else if (order.status === 'FULFILLING') this.deliver(order, at)
    else this.move(order, 'FULFILLING', at)
  }

  private deliver(order: OrderState, at: number) {
    const item = this.state.items.get(order.itemId)
    // Items with a `providerSku` get a fresh code. Others use up their own list, and taking the
    // code off it keeps it from being given twice; an empty list makes the order fail.
    const code = item?.providerSku ? newCode() : item?.codes.shift()
    if (!code) return this.fail(order, 'no-provider', at)
    order.deliveries = [{ id: this.platform.world.newId(), code, viewed: false }]
    if (order.invoiceStatus === 'PENDING') order.invoiceStatus = 'ISSUED'
    this.move(order, 'FULFILLED', at)
    this.tell(order)
  }

  /** Whatever was paid comes back: ZEL with the days it had left, lira to the card. */
  private fail(order: OrderState, reason: string, at = this.platform.now()) {
    order.invoiceStatus = 'N_A'
    // Of the statuses that can fail, only `FULFILLING` means that lira has been paid. The status
    // has to be read before either branch moves the order.
    if (order.status === 'FULFILLING' && order.method === 'try') this.giveBackLira(order, reason, at)
    else {
      order.failureReason = reason
      this.move(order, 'FAILED', at)
    }
    if (order.paid.length) {
      // `splice(0)` empties `paid` while handing it over, so the same ZEL cannot come back twice.
      this.state.purseOf(order.userId).wallet.giveBack(order.paid.splice(0), this.platform.now())
      this.platform.economy.walletChanged(order.userId)
    }
    this.tell(order)
  }

  /**
   * Status and `since` change together, because `dueAt` counts from `since`. A status set without
   * it would fall due at the wrong time.
   */
  private move(order: OrderState, status: OrderStatus, at = this.platform.now()) {
    order.status = status
    order.since = at
  }

  /**
   * Sends the status as it is at this moment, so it is called after `move`.
   */
  private tell({ id, userId, status }: OrderState) {
    this.platform.notify(userId, { type: 'MARKET_ORDER', tab: 'system', extra: { orderId: id, status } })
  }
}

/**
 * An order that has been `PAID` since 5,000 is due at 6,000; a status missing from `STAYS_MS` is
 * never due.
 */
const dueAt = ({ status, since }: OrderState) => since + (STAYS_MS[status] ?? Number.POSITIVE_INFINITY)
