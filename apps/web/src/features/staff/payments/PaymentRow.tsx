/*
 * Shows one payment as a table row, with its state, its reference numbers and the decisions open
 * to the user. The row changes nothing itself: a button reports the decision through onDecide, and
 * the page opens the dialog for it. A button needs both that callback and the payment's own
 * canRefund or canCancel flag.
 */
import { textIn } from '@kelva/contract/localizedText'
import type { OrderStatus } from '@kelva/contract/market'
import type { StaffPayment } from '@kelva/contract/staff/payments'
import { Badge, type BadgeTone, Button } from '@kelva/ui'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { MISSING, StaffPersonChip, useStaffI18n } from '../kit'
import { formatTry } from '../storefront/values'
import { useProviderName } from './useProviderName'

/**
 * The values are also parts of text keys in the decision dialog, such as payments.refundTitle, so
 * a new one needs its own texts.
 */
export type PaymentDecision = 'refund' | 'cancel'

/**
 * A status not listed here gives the badge an undefined tone.
 */
const PAYMENT_STATUS_TONES: Partial<Record<OrderStatus, BadgeTone>> = {
  FULFILLED: 'success',
  PAID: 'accent',
  REFUNDED: 'outline',
  FAILED: 'danger',
  CANCELLED: 'outline',
}

interface PaymentRowProps {
  payment: StaffPayment
  /** Absent for people who may only view. */
  onDecide?: (decision: PaymentDecision) => void
}

export const PaymentRow = recordRow(function PaymentRow({ payment, onDecide }: PaymentRowProps) {
  const { t, lang } = useStaffI18n()
  const providerName = useProviderName()
  // codesViewed has three states: null shows nothing about a code, false shows it as hidden, true
  // as shown. A plain truth test would lose the difference between null and false.
  const { status, provider, providerRef, providerTxn, refundRef, items, codesViewed, failureReason } = payment
  // Absent numbers are dropped before joining, so a payment with only a providerRef shows no stray
  // separators, and one without numbers shows MISSING.
  const numbers = [providerRef, providerTxn, refundRef && t('payments.refundRef', { ref: refundRef })].filter(Boolean)
  return (
    <tr data-testid="payment-row">
      <td>
        <StaffPersonChip user={payment.buyer} />
      </td>
      <td>{items.map(({ name, qty }) => textIn(name, lang) + (qty > 1 ? ` ×${qty}` : '')).join(', ')}</td>
      <td>{formatTry(payment.amountKurus, lang)}</td>
      <td>
        <Badge tone={PAYMENT_STATUS_TONES[status]}>{t(`market.status.${status}`)}</Badge>
        {failureReason && ` ${failureReason}`}
        {codesViewed !== null && ` · ${t(codesViewed ? 'market.codeShown' : 'market.codeHidden')}`}
      </td>
      <td>
        {providerName(provider)}
        <span className="staff-payments-numbers">{numbers.join(' · ') || MISSING}</span>
      </td>
      <td>
        <RelativeTime date={payment.createdAt} />
      </td>
      <td>
        {onDecide && (
          <span className="staff-cell">
            {payment.canRefund && (
              <Button size="sm" variant="secondary" data-testid="payment-refund" onClick={() => onDecide('refund')}>
                {t('payments.refund')}
              </Button>
            )}
            {payment.canCancel && (
              <Button size="sm" variant="ghost" onClick={() => onDecide('cancel')}>
                {t('payments.cancel')}
              </Button>
            )}
          </span>
        )}
      </td>
    </tr>
  )
}, 'tr')
