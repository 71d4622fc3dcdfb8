import { textIn } from '@kelva/contract/localizedText'
import type { MarketOrder } from '@kelva/contract/market'
import { Badge } from '@kelva/ui'
import type { RevealedCode } from '../api'
import { paymentAddress } from '../items/paymentPage'
import { useMarketText } from '../useMarketText'
import { OrderCodes } from './OrderCodes'
import { orderExplanation, orderStatusTone } from './orderStatus'
import '@kelva/ui/components/Card/Card.css'
import '../marketSubpage.css'
import './order.css'

interface OrderCardProps {
  order: MarketOrder
  /** The codes that this page has shown. */
  codes: readonly RevealedCode[]
  onReveal: () => void
}

/** The bought item, the state of its order, and the next action. */
export function OrderCard({ order, codes, onReveal }: OrderCardProps) {
  const { t, lang, n, date, tl } = useMarketText()
  const { status, totalTryKurus, totalZel, payment, deliveries } = order
  const paymentPage = payment && paymentAddress(payment.url)
  const isLira = order.paymentMethod === 'TRY'
  const zel = totalZel === null ? '—' : t('zel', { value: n(totalZel) })
  const explanation = orderExplanation(order)
    .map((key) => t(key, { defaultValue: '' }))
    .filter(Boolean)
    .join(' ')
  return (
    <section className="qv-card eco-panel">
      <div className="eco-order-head">
        <h2 className="qv-t-h2">{order.items.map(({ item }) => textIn(item.name, lang)).join(', ')}</h2>
        <Badge tone={orderStatusTone(status)}>{t(`orders.status.${status}`)}</Badge>
      </div>
      <p className="eco-order-facts qv-t-sm qv-c-3">
        <span>
          {totalTryKurus === null ? zel : tl(totalTryKurus)} · {date(order.createdAt)}
        </span>
        {/* Support asks for the number, and the apps show no address to read it from. */}
        <span>#{order.id}</span>
      </p>
      {/* The text changes by itself while the order is processed. */}
      <p role="status">{explanation}</p>
      {paymentPage && (
        <a className="qv-btn qv-btn--primary qv-btn--sm eco-order-pay" href={paymentPage}>
          {t('order.pay')}
        </a>
      )}
      {isLira && order.invoiceStatus !== 'N_A' && (
        <p className="qv-t-sm qv-c-2">{t(`order.invoice.${order.invoiceStatus}`)}</p>
      )}
      {deliveries.length > 0 && <OrderCodes deliveries={deliveries} codes={codes} onReveal={onReveal} />}
    </section>
  )
}
