import { textIn } from '@kelva/contract/localizedText'
import type { MarketItem, MarketOrder, OrderStatus } from '@kelva/contract/market'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { refreshWallet, setWallet, useWalletStore } from '../../../core/economy/wallet'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { ApiError } from '../../../core/server/api'
import { readNewest } from '../../../core/server/cachedData'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { newRequestKey } from '../../../core/server/requestKey'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { invalidateMarket, itemQuery, type PaymentMethod, placeOrder } from '../api'
import { type MarketText, useMarketText } from '../useMarketText'
import { showOwned } from './cachedItems'
import { forgetAnswered, keepUntilAnswered, unansweredKey } from './orderKeys'
import { openPaymentPage } from './paymentPage'

export interface Purchase {
  item: MarketItem
  method: PaymentMethod
}

type Wallet = ReturnType<typeof useWalletStore.getState>

/** These came to nothing, and what was paid for them comes back. */
const GIVEN_UP: ReadonlySet<OrderStatus> = new Set(['FAILED', 'REFUNDED', 'CANCELLED'])

/** Whoever has seen the code knows of the order, and means another one. */
const isOver = ({ status, deliveries }: MarketOrder) => GIVEN_UP.has(status) || deliveries.some(({ viewed }) => viewed)

/** The price was another one when the person agreed to it. */
class PriceChangedError extends Error {}

const priceOf = ({ priceZel, priceTryKurus }: MarketItem, method: PaymentMethod) =>
  method === 'zel' ? priceZel : priceTryKurus

/** The market's own no: there is no order under this key. Any other failure may stand between an order and its answer. */
const isRefusal = (reason: unknown) =>
  reason instanceof ApiError && (reason.code === 'MARKET_BLOCKED' || reason.details?.reason === 'TERMS_CHANGED')

/**
 * One purchase, however often it has to be confirmed until an answer comes: all sendings carry one key, for which the
 * server makes one order.
 */
export function usePurchase({ item, method }: Purchase, onClose: () => void) {
  const text = useMarketText()
  const cache = useQueryClient()
  const navigate = useNavigate()
  const { toast } = useToast()
  const isShown = useIsShown()
  const errorText = useApiErrorText()
  const { isSending, error, submit } = useSubmission((reason) => refusalText(reason, text) ?? errorText(reason))
  const wallet = useWalletStore()

  const [earlierKey] = useState(() => unansweredKey(item.id, method))
  const sentKey = useRef(earlierKey)
  /** The wallet before an order that may stand by now: today's may be the one after it. */
  const [walletBefore, setWalletBefore] = useState<Wallet | 'unknown' | null>(earlierKey ? 'unknown' : null)
  const price = item.priceZel ?? 0
  const payingWallet = walletBefore ?? wallet
  const balanceBefore = payingWallet === 'unknown' ? null : payingWallet.balance

  async function order(): Promise<MarketOrder & { before: Wallet | 'unknown' }> {
    // Another page may have sent the same by now and still wait for its answer.
    const waitingKey = unansweredKey(item.id, method)
    const isOthers = waitingKey !== undefined && waitingKey !== sentKey.current
    const before = isOthers ? 'unknown' : (walletBefore ?? useWalletStore.getState())
    const key = waitingKey ?? sentKey.current ?? newRequestKey()
    sentKey.current = key
    setWalletBefore(before)
    keepUntilAnswered(item.id, method, key)
    let answer: MarketOrder
    try {
      answer = await placeOrder(item.id, method, key)
    } catch (reason) {
      if (isRefusal(reason)) {
        forgetAnswered(item.id, method)
        setWalletBefore(null)
      }
      // The order may stand all the same, or the market is no longer as it was shown.
      void refreshWallet()
      void invalidateMarket(cache)
      throw reason
    }
    const isEarlier = isOthers || key === earlierKey
    if (!isEarlier || !isOver(answer) || !isShown()) return { before, ...answer }
    // What is over is not what is ordered now.
    forgetAnswered(item.id, method)
    sentKey.current = newRequestKey()
    return order()
  }

  async function requireKnownPrice() {
    const newest = await readNewest(cache, itemQuery(item)).catch(() => item)
    if (priceOf(newest, method) === priceOf(item, method)) return
    void invalidateMarket(cache)
    throw new PriceChangedError()
  }

  const confirm = () =>
    submit(async () => {
      await requireKnownPrice()
      const { before, id, payment, totalZel } = await order()
      const paid = totalZel ?? price
      if (method === 'zel') debit(before, paid)
      if (method === 'zel' && paid !== price) {
        toast({ tone: 'warning', title: text.t('paidOther', { value: text.n(paid) }) })
      }
      // The payment page does not wait for what this one reads.
      void invalidateMarket(cache)
      // Whoever has gone elsewhere finds it among their orders, and is led to it before they pay for another.
      if (item.kind === 'EPIN' && !isShown()) return
      forgetAnswered(item.id, method)
      if (method === 'try' && payment) await openPaymentPage(payment.url)
      if (item.kind === 'EPIN') {
        if (isShown()) navigate(`/market/orders/${id}`)
        return
      }
      showOwned(cache, item)
      toast({ tone: 'success', title: text.t('bought', { name: textIn(item.name, text.lang) }) })
      onClose()
    })

  return {
    confirm,
    isSending,
    error,
    /** Null while it is not known, and for what the balance does not reach. */
    balanceAfter: balanceBefore !== null && balanceBefore >= price ? balanceBefore - price : null,
  }
}

/** Takes the price off at once, unless a newer balance has come since the order was first sent. */
function debit(before: Wallet | 'unknown', price: number): void {
  const { balance, pending } = useWalletStore.getState()
  if (useWalletStore.getState() === before && balance !== null) setWallet({ balance: balance - price, pending })
  void refreshWallet()
}

/** What the market says to a refused order; null where it has no words of its own. */
function refusalText(reason: unknown, { t, n }: MarketText): string | null {
  if (reason instanceof PriceChangedError) return t('confirm.priceChanged')
  if (!(reason instanceof ApiError) || !reason.details?.reason) return null
  const { reason: why, missing } = reason.details
  if (why === 'TERMS_CHANGED') return t('confirm.termsChanged')
  if (reason.code !== 'MARKET_BLOCKED') return null
  const value = typeof missing === 'number' ? n(missing) : ''
  return t(`blocked.${why}`, { value, defaultValue: '' }).trim() || null
}
