import type { LedgerEntry } from '@kelva/contract/market'
import type { TFunction } from 'i18next'

export const formatSignedAmount = (amount: number): string => (amount > 0 ? `+${amount}` : String(amount))

/** The reason of a wallet entry: the rule that paid, or the kind of movement. */
export function ledgerLabel(t: TFunction, { type, ruleCode }: LedgerEntry): string {
  const label = t(`ledger.${type}`)
  return type === 'EARN' && ruleCode ? t(`rules.names.${ruleCode}`, { defaultValue: label }) : label
}

/** The change of the balance, or of the held amount if the balance stayed the same. */
export function ledgerAmount(t: TFunction, { amount, pendingAmount }: LedgerEntry): string {
  return amount === 0 && pendingAmount !== 0
    ? t('wallet.held', { value: formatSignedAmount(pendingAmount) })
    : t('zel', { value: formatSignedAmount(amount) })
}

/** People who lost ZEL by a decision of the team may appeal. */
export const canAppeal = ({ type, amount, pendingAmount }: LedgerEntry): boolean =>
  type === 'CLAWBACK' || (type === 'ADMIN_ADJUST' && amount + pendingAmount < 0)
