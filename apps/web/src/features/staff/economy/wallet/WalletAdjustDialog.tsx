import type { Snowflake } from '@kelva/contract/records'
import type { StaffLedgerEntry } from '@kelva/contract/staff/economy'
import { Input } from '@kelva/ui'
import { useState } from 'react'
import { formatStaffNumber, ReasonConfirmDialog, typedNumber, useStaffI18n } from '../../kit'
import { useAdjustment } from './useAdjustment'

const ADJUSTMENT_MAX = 1_000_000

interface WalletAdjustDialogProps {
  userId: Snowflake
  entries: readonly StaffLedgerEntry[]
  onClose: () => void
}

/** Adds ZEL to a wallet, or removes it with a minus. */
export function WalletAdjustDialog({ userId, entries, onClose }: WalletAdjustDialogProps) {
  const { t, lang } = useStaffI18n()
  const adjust = useAdjustment(userId, entries)
  const [typed, setTyped] = useState('')
  const amount = Math.trunc(typedNumber(typed.trim()))
  const isAmount = Math.abs(amount) <= ADJUSTMENT_MAX
  return (
    <ReasonConfirmDialog
      title={t('economy.wallet.adjustTitle')}
      description={t('economy.wallet.adjustLead')}
      confirmLabel={t('economy.wallet.adjust')}
      canConfirm={isAmount && amount !== 0}
      onConfirm={(reason) => adjust(amount, reason)}
      onClose={onClose}
    >
      <Input
        label={t('economy.wallet.amountField')}
        help={t('economy.wallet.amountHelp')}
        error={
          !isAmount &&
          typed.trim() !== '-' &&
          t('economy.wallet.amountWrong', { max: formatStaffNumber(ADJUSTMENT_MAX, lang) })
        }
        value={typed}
        // Not a number field: it changes its value when the dialog is scrolled, and reads 12,5 as 125. Nor a numeric
        // keyboard: on phones it has no minus.
        autoComplete="off"
        autoFocus
        data-testid="staff-wallet-amount"
        onChange={({ target }) => setTyped(target.value)}
      />
    </ReasonConfirmDialog>
  )
}
