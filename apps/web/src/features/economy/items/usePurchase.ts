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
import { useJustChanged } from '../../../shell/parts/useJustChanged'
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

/** These orders failed or were cancelled, and the payment is returned. */
const GIVEN_UP: ReadonlySet<OrderStatus> = new Set(['FAILED', 'REFUNDED', 'CANCELLED'])

/** People who have seen the code know about the order, so they mean a new one. */
const isOver = ({ status, deliveries }: MarketOrder) => GIVEN_UP.has(status) || deliveries.some(({ viewed }) => viewed)

/** The price has changed since the person agreed to it. */
class PriceChangedError extends Error {}

const priceOf = ({ priceZel, priceTryKurus }: MarketItem, method: PaymentMethod) =>
  method === 'zel' ? priceZel : priceTryKurus

/** A refusal by the market itself: there is no order for this key. After any other failure the order may exist. */
const isRefusal = (reason: unknown) =>
  reason instanceof ApiError && (reason.code === 'MARKET_BLOCKED' || reason.details?.reason === 'TERMS_CHANGED')

/**
 * One purchase, even if it has to be confirmed several times until an answer comes: all requests have the same key, for
 * which the server creates one order.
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
  /** The wallet before an order that may exist by now: the present balance may already be the one after it. */
  const [walletBefore, setWalletBefore] = useState<Wallet | 'unknown' | null>(earlierKey ? 'unknown' : null)
  const price = item.priceZel ?? 0
  const payingWallet = walletBefore ?? wallet
  const balanceBefore = payingWallet === 'unknown' ? null : payingWallet.balance

  async function order(): Promise<MarketOrder & { before: Wallet | 'unknown' }> {
    // Another page may have sent the same order and still wait for its answer.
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
      // The order may exist all the same, or the shown market data may be old.
      void refreshWallet()
      void invalidateMarket(cache)
      throw reason
    }
    const isEarlier = isOthers || key === earlierKey
    if (!isEarlier || !isOver(answer) || !isShown()) return { before, ...answer }
    // The key belongs to a finished order, so the new purchase needs a new key.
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

  const isPriceUnread = useJustChanged(priceOf(item, method))

  const buy = () =>
    submit(async () => {
      await requireKnownPrice()
      const { before, id, payment, totalZel } = await order()
      const paid = totalZel ?? price
      if (method === 'zel') debit(before, paid)
      if (method === 'zel' && paid !== price) {
        toast({ tone: 'warning', title: text.t('paidOther', { value: text.n(paid) }) })
      }
      // Not awaited: the payment page must open at once.
      void invalidateMarket(cache)
      // People who have left the page find it among their orders, and are led to it before they pay for another.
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
    confirm: () => void (!isPriceUnread() && buy()),
    isSending,
    error,
    /** Null while it is unknown, and when the balance is too low. */
    balanceAfter: balanceBefore !== null && balanceBefore >= price ? balanceBefore - price : null,
  }
}

/** Subtracts the price at once, unless a newer balance has come since the order was first sent. */
function debit(before: Wallet | 'unknown', price: number): void {
  const { balance, pending } = useWalletStore.getState()
  if (useWalletStore.getState() === before && balance !== null) setWallet({ balance: balance - price, pending })
  void refreshWallet()
}

/** The text for an order that the market refused; null without a special one. */
function refusalText(reason: unknown, { t, n }: MarketText): string | null {
  if (reason instanceof PriceChangedError) return t('confirm.priceChanged')
  if (!(reason instanceof ApiError) || !reason.details?.reason) return null
  const { reason: why, missing } = reason.details
  if (why === 'TERMS_CHANGED') return t('confirm.termsChanged')
  if (reason.code !== 'MARKET_BLOCKED') return null
  const value = typeof missing === 'number' ? n(missing) : ''
  return t(`blocked.${why}`, { value, defaultValue: '' }).trim() || null
}
