/** What people paid in lira, for the staff who follow it. */
import { HOUR_MS } from '@kelva/contract/durations'
import { PaymentExportRequest, type PaymentFilters, PaymentsQuery } from '@kelva/contract/staff/commerceRequests'
import { PAYMENT_EXPORT_MAX, type PaymentListPage, type StaffPayment } from '@kelva/contract/staff/payments'
import { ReasonRequest } from '@kelva/contract/staff/requests'
import { sellsCodes } from '../economy/availability'
import { dayOf } from '../economy/calendar'
import { canRefund } from '../economy/orders'
import type { OrderState } from '../economy/state'
import { body, type Family, newestPage, param, query } from '../http'
import { conflict, Refusal } from '../refusals'
import { activePayments } from '../staff/integrations'

/**
 * Shows staff the orders paid by the 'try' method, refunds or cancels one of them, and exports a
 * selection as CSV. The list and the export both take their orders from matching and shape them
 * with paymentView, so they agree on filters and fields. Totals are counted over the whole
 * selection, not over the page sent. The refund and cancel routes find their order through
 * orderOf, test its state after the body has arrived, and log the action with the reason given.
 */
const HAS_MONEY: ReadonlySet<OrderState['status']> = new Set(['PAID', 'FULFILLING', 'FULFILLED'])

/** One line of the file. Text that a spreadsheet would take for a formula stays text. */
const csvLine = (cells: readonly unknown[]) =>
  cells
    .map(
      (cell) =>
        `"${String(cell ?? '')
          .replace(/^[=+\-@\t\r]/, "'$&")
          .replaceAll('"', '""')}"`,
    )
    .join(',')

export const staffPayments: Family = (app, platform) => {
  const { staff } = platform

  // Gaps in an order are filled for display: a missing amount becomes 0 and an item that is no
  // longer in the economy gives an empty list. codesViewed is null without deliveries, because
  // every() on an empty array would report true. With two deliveries of which one is viewed it is
  // false.
  const paymentView = (order: OrderState): StaffPayment => {
    const item = platform.world.economy.items.get(order.itemId)
    const { id, status, payment, totalTryKurus, userId, deliveries, failureReason, createdAt } = order
    return {
      id,
      status,
      provider: payment?.provider ?? null,
      providerRef: payment?.ref ?? null,
      providerTxn: payment?.txn ?? null,
      refundRef: payment?.refundRef ?? null,
      amountKurus: totalTryKurus ?? 0,
      items: item ? [{ name: { tr: item.name.tr ?? '', en: item.name.en ?? '' }, qty: 1 }] : [],
      buyer: staff.person(userId),
      codesViewed: deliveries.length > 0 ? deliveries.every(({ viewed }) => viewed) : null,
      failureReason,
      canRefund: canRefund(order),
      canCancel: status === 'PAYMENT_PENDING',
      createdAt: platform.world.iso(createdAt),
    }
  }

  // A filter that is left out lets every order pass, and those given must all hold. Both days are
  // included, so the same day in from and to selects that one day. ref must equal the order's id
  // or one of its three payment references in full. The result is a new array in the order of the
  // map.
  const matching = ({ status, provider, user, ref, from, to }: PaymentFilters): OrderState[] => {
    // The buyer may be given as a name, with or without a leading @, or as an id. Text that
    // belongs to no account name is used as an id, so an unknown name does not drop the filter and
    // show everybody's orders.
    const buyer = user && (platform.world.accountByName(user.replace(/^@/, ''))?.user.id ?? user)
    return [...platform.world.economy.orders.values()].filter((order) => {
      const { id, method, payment, userId, createdAt } = order
      const day = dayOf(createdAt)
      return (
        method === 'try' &&
        (!status || order.status === status) &&
        (!provider || payment?.provider === provider) &&
        (!buyer || userId === buyer) &&
        (!ref || [id, payment?.ref, payment?.txn, payment?.refundRef].includes(ref)) &&
        (!from || day >= from) &&
        (!to || day <= to)
      )
    })
  }

  // Amounts are added in kuruş, with a missing one as 0. A FULFILLED order of 5000 and a REFUNDED
  // one of 2000 give count 2, paidKurus 5000 and refundedKurus 2000: refunded money is not part of
  // the paid sum.
  const totalsOf = (orders: readonly OrderState[]): PaymentListPage['totals'] => {
    const sum = (counts: (order: OrderState) => boolean) =>
      orders.filter(counts).reduce((total, { totalTryKurus }) => total + (totalTryKurus ?? 0), 0)
    // The comparison is strict: a PAID order whose since lies 61 minutes back is late, one at
    // exactly 60 minutes is not. Late orders and failed ones that can still be refunded make up
    // the attention count.
    const isLate = ({ status, since }: OrderState) =>
      (status === 'PAID' || status === 'FULFILLING') && since < platform.now() - HOUR_MS
    return {
      count: orders.length,
      paidKurus: sum(({ status }) => HAS_MONEY.has(status)),
      refundedKurus: sum(({ status }) => status === 'REFUNDED'),
      attention: orders.filter((order) => isLate(order) || (order.status === 'FAILED' && canRefund(order))).length,
    }
  }

  app.get('/staff/payments', (c) => {
    staff.enter(c, 'billing.view')
    // before and limit are split off so that matching sees the filters alone. The totals therefore
    // stay the same while somebody pages through the list.
    const { before, limit, ...filters } = query(c, PaymentsQuery)
    const found = matching(filters)
    const active = activePayments(platform.world)
    return c.json({
      ...newestPage(found, { before, limit }, paymentView),
      totals: totalsOf(found),
      sales: {
        open: platform.world.staff.setting('economy').marketEnabled && sellsCodes(platform.world).try,
        provider: active?.provider ?? null,
        mock: false,
        live: active?.live ?? false,
      },
    } satisfies PaymentListPage)
  })

  const targetOf = ({ id }: OrderState) => ({ type: 'MARKET_ORDER', id, label: id }) as const
  const orderOf = (id: string) => {
    const order = platform.world.economy.orders.get(id)
    // An order paid by another method answers like one that does not exist. The optional chaining
    // covers both cases, since undefined is not 'try' either.
    if (order?.method !== 'try') throw new Refusal(404, 'NOT_FOUND', 'Bulunamadı.')
    return order
  }

  app.post('/staff/payments/:id/refund', async (c) => {
    const actor = staff.change(c, 'billing.refund')
    const order = orderOf(param(c, 'id'))
    const { reason } = await body(c, ReasonRequest)
    // Tested after the body has been awaited, because the order may change during that wait.
    // Nothing is awaited between this test and the refund.
    if (!canRefund(order)) throw conflict('Bu ödeme iade edilemez.')
    // A refund that does not go through is no error for the caller: it is logged with the outcome
    // 'failed' and answered in the same form as a success.
    const outcome = platform.economy.orders.refund(order) ? 'refunded' : 'failed'
    staff.log(actor, 'PAYMENT_REFUND', targetOf(order), { reason, outcome, amount: order.totalTryKurus })
    return c.json({ outcome })
  })

  app.post('/staff/payments/:id/cancel', async (c) => {
    const actor = staff.change(c, 'billing.refund')
    const order = orderOf(param(c, 'id'))
    const { reason } = await body(c, ReasonRequest)
    // As with a refund, the status is read after the wait for the body, so an order that was paid
    // meanwhile is not cancelled.
    if (order.status !== 'PAYMENT_PENDING') throw conflict('Bu sipariş artık iptal edilemez.')
    platform.economy.orders.decide(order, 'cancel')
    staff.log(actor, 'PAYMENT_CANCEL', targetOf(order), { reason })
    return c.body(null, 204)
  })

  app.post('/staff/payments/export', async (c) => {
    const actor = staff.change(c, 'billing.view')
    const { reason, ...filters } = await body(c, PaymentExportRequest)
    // Reversed before the cut below, so that a selection over the limit keeps the orders added
    // last. matching returns its own array, so reversing in place leaves the stored orders alone.
    const found = matching(filters).reverse()
    const lines = found.slice(0, PAYMENT_EXPORT_MAX).map((order) => {
      const { id, createdAt, buyer, items, amountKurus, status, provider, ...numbers } = paymentView(order)
      const { providerRef, providerTxn, refundRef } = numbers
      const names = items.map(({ name }) => name.tr).join('; ')
      // From kuruş to lira with two decimals: 12345 becomes 123.45, and 500 becomes 5.00.
      const price = (amountKurus / 100).toFixed(2)
      // The cells must stay in the order of the head below, since nothing but their position ties
      // a value to its column. A missing buyer or reference becomes an empty cell in csvLine.
      return csvLine([
        id,
        createdAt,
        buyer?.username,
        names,
        price,
        status,
        provider,
        providerRef,
        providerTxn,
        refundRef,
      ])
    })
    const head = csvLine([
      'order',
      'date',
      'buyer',
      'items',
      'try',
      'status',
      'provider',
      'payment',
      'transaction',
      'refund',
    ])
    // rows counts the orders written, without the head and after the cut, so it can be lower than
    // the number found.
    staff.log(actor, 'PAYMENT_EXPORT', null, { reason, filters, rows: lines.length })
    return c.json({
      // The mark at the beginning tells spreadsheets that the file is in Unicode.
      csv: `\uFEFF${[head, ...lines].join('\r\n')}\r\n`,
      filename: `kelva-odemeler-${dayOf(platform.now())}.csv`,
      rows: lines.length,
      truncated: found.length > PAYMENT_EXPORT_MAX,
    })
  })
}
