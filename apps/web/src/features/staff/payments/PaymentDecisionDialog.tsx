import type { StaffPayment } from '@kelva/contract/staff/payments'
import { useToast } from '@kelva/ui'
import { useRef } from 'react'
import { ApiError } from '../../../core/server/api'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { staffMarketKeys } from '../market/api'
import { formatTry } from '../storefront/values'
import { cancelPayment, paymentsKey, readPayment, refundPayment } from './api'
import type { PaymentDecision } from './PaymentRow'
import { useProviderName } from './useProviderName'

const REFRESHED = [paymentsKey, staffMarketKeys.all]

interface PaymentDecisionDialogProps {
  payment: StaffPayment
  decision: PaymentDecision
  onClose: () => void
}

/** Refunds a payment, or closes an order that was not paid. */
export function PaymentDecisionDialog({ payment, decision, onClose }: PaymentDecisionDialogProps) {
  const { t, lang } = useStaffI18n()
  const { toast } = useToast()
  const write = useStaffWrite()
  const providerName = useProviderName()

  /** Whether the buyer has seen the code, as far as the user of this dialog knows. */
  const isCodeSeen = useRef(payment.codesViewed)

  async function giveBack(reason: string) {
    const now = await readPayment(payment.id)
    // Refunded by a colleague, or by an earlier try whose answer was lost.
    if (now?.status === 'REFUNDED') return { outcome: 'refunded' }
    // The buyer would keep both the money and the code, so the user must know that before a refund.
    if (now?.codesViewed && !isCodeSeen.current) {
      isCodeSeen.current = true
      throw new ApiError(409, 'CONFLICT', '', { reason: 'CODE_SEEN_MEANWHILE' })
    }
    return refundPayment(payment.id, reason)
  }

  async function refund(reason: string) {
    const { outcome } = await write(() => giveBack(reason), { done: null, refresh: REFRESHED })
    // A provider's refusal is an answer too: the refund can be tried again.
    const isRefunded = outcome === 'refunded'
    toast({
      id: 'refund',
      tone: isRefunded ? 'success' : 'error',
      title: t(isRefunded ? 'payments.refunded' : 'payments.refundFailed'),
    })
  }
  const cancel = (reason: string) =>
    write(() => cancelPayment(payment.id, reason), { done: t('payments.cancelled'), refresh: REFRESHED })

  const about = { amount: formatTry(payment.amountKurus, lang), provider: providerName(payment.provider) }
  return (
    <ReasonConfirmDialog
      title={t(`payments.${decision}Title`, about)}
      description={t(`payments.${decision}Description`, about)}
      confirmLabel={t(`payments.${decision}`)}
      destructive
      isOnce
      onConfirm={decision === 'refund' ? refund : cancel}
      onClose={onClose}
    />
  )
}
