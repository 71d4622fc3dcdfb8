import type { LedgerEntry } from '@kelva/contract/market'
import type { TFunction } from 'i18next'

export const formatSignedAmount = (amount: number): string => (amount > 0 ? `+${amount}` : String(amount))

/** What moved the wallet: the rule that paid, or the kind of movement. */
export function ledgerLabel(t: TFunction, { type, ruleCode }: LedgerEntry): string {
  const label = t(`ledger.${type}`)
  return type === 'EARN' && ruleCode ? t(`rules.names.${ruleCode}`, { defaultValue: label }) : label
}

/** What the entry did to the balance, or to what is held where the balance stayed. */
export function ledgerAmount(t: TFunction, { amount, pendingAmount }: LedgerEntry): string {
  return amount === 0 && pendingAmount !== 0
    ? t('wallet.held', { value: formatSignedAmount(pendingAmount) })
    : t('zel', { value: formatSignedAmount(amount) })
}

/** Whoever lost ZEL by somebody's decision may ask for another one. */
export const canAppeal = ({ type, amount, pendingAmount }: LedgerEntry): boolean =>
  type === 'CLAWBACK' || (type === 'ADMIN_ADJUST' && amount + pendingAmount < 0)
