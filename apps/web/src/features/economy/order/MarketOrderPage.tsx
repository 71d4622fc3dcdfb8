import type { Snowflake } from '@kelva/contract/records'
import { EmptyState, Skeleton } from '@kelva/ui'
import { useState } from 'react'
import { useParams } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { type RevealedCode, useMarketOrder } from '../api'
import { MarketSubpage } from '../MarketSubpage'
import { useMarketText } from '../useMarketText'
import { CodeRevealDialog } from './CodeRevealDialog'
import { OrderCard } from './OrderCard'
import { OrderDocuments } from './OrderDocuments'

/** One order, from its payment to its codes. */
export function MarketOrderPage() {
  const { t } = useMarketText()
  const { id = '' } = useParams()
  const meId = useGatewayStore((state) => state.me?.id)
  return (
    <MarketSubpage icon="gift" title={t('order.title')}>
      {/* The codes on the page belong to one order and one person. */}
      <OpenedOrder key={`${meId} ${id}`} orderId={id} />
    </MarketSubpage>
  )
}

function OpenedOrder({ orderId }: { orderId: Snowflake }) {
  const { t } = useMarketText()
  const { data: order, error, isPending } = useMarketOrder(orderId)
  // The codes exist only here and disappear with the page; later the password is needed again.
  const [codes, setCodes] = useState<readonly RevealedCode[]>([])
  const [isAsking, setIsAsking] = useState(false)

  if (isPending) return <Skeleton h={200} r={14} />
  // A failed poll does not concern the order, and codes that have been shown are never removed.
  const isGone = error instanceof ApiError && error.status === 404 && codes.length === 0
  if (!order || isGone) return <EmptyState kind="not-found" title={t('order.notFound')} />
  return (
    <>
      <OrderCard order={order} codes={codes} onReveal={() => setIsAsking(true)} />
      {order.paymentMethod === 'TRY' && <OrderDocuments termsVersion={order.termsVersion} />}
      {isAsking && <CodeRevealDialog orderId={orderId} onCodes={setCodes} onClose={() => setIsAsking(false)} />}
    </>
  )
}
