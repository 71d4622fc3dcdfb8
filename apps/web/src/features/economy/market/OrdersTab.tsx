/*
 * Lists the user's orders as rows with a link to the order, its date, total and status. The loaded
 * pages are joined in the order in which they arrive, without sorting here, and LoadMore brings
 * further ones. Loading, failure and an empty list are told apart before any row is drawn.
 */
import { textIn } from '@kelva/contract/localizedText'
import type { MarketOrder } from '@kelva/contract/market'
import { Badge, EmptyState, Skeleton } from '@kelva/ui'
import { Link } from 'react-router'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useMyOrders } from '../api'
import { useMarketText } from '../useMarketText'
import { ReadFailure } from './ReadFailure'
import '@kelva/ui/components/Card/Card.css'
import './market.css'

/**
 * A status that is not listed here, such as CANCELLED, gets the neutral tone.
 */
const TONES = { FULFILLED: 'success', FAILED: 'danger', REFUNDED: 'danger' } as const

/** What the user has bought so far, the newest first. */
export function OrdersTab() {
  const { t } = useMarketText()
  const query = useMyOrders()
  const orders = query.data?.pages.flatMap((page) => page.orders) ?? []
  if (query.isPending) return <Skeleton h={180} r="var(--radius-xl)" />
  // Must precede the check for an empty list, or a failed read would tell users that they have
  // never ordered.
  if (!query.data) return <ReadFailure onRetry={() => void query.refetch()} />
  if (orders.length === 0) {
    return <EmptyState kind="no-messages" title={t('orders.empty')} description={t('orders.emptyHelp')} />
  }
  return (
    <>
      <ul className="eco-orders qv-card">
        {orders.map((order) => (
          <OrderRow key={order.id} order={order} />
        ))}
      </ul>
      <LoadMore byPress query={query} label={t('more')} />
    </>
  )
}

function OrderRow({ order }: { order: MarketOrder }) {
  const { t, n, tl, date, lang } = useMarketText()
  const { id, items, totalZel, totalTryKurus, status, createdAt } = order
  // The dash is seen only when both totals are null. A zel total takes precedence, even one of 0,
  // because the row compares it with null.
  const lira = totalTryKurus === null ? '—' : tl(totalTryKurus)
  return (
    <li>
      <span className="eco-order-what">
        <Link to={`/market/orders/${id}`} className="qv-t-label">
          {items.map(({ item }) => textIn(item.name, lang)).join(', ')}
        </Link>
        <time className="qv-t-caption qv-c-3" dateTime={createdAt}>
          {date(createdAt)}
        </time>
      </span>
      <span className="eco-order-total">{totalZel === null ? lira : t('zel', { value: n(totalZel) })}</span>
      <Badge tone={status in TONES ? TONES[status as keyof typeof TONES] : 'neutral'}>
        {t(`orders.status.${status}`)}
      </Badge>
    </li>
  )
}
