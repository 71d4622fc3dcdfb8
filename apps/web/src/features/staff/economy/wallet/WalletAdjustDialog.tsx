import type { Snowflake } from '@kelva/contract/records'
import type { StaffLedgerEntry } from '@kelva/contract/staff/economy'
import { Input } from '@kelva/ui'
import { useState } from 'react'
import { ReasonConfirmDialog, staffQueryKeys, typedNumber, useStaffI18n, useStaffWrite } from '../../kit'
import { adjustWallet } from '../api'

const ADJUSTMENT_MAX = 1_000_000

interface WalletAdjustDialogProps {
  userId: Snowflake
  entries: readonly StaffLedgerEntry[]
  onClose: () => void
}

/** Gives somebody ZEL, or takes it with a minus. */
export function WalletAdjustDialog({ userId, entries, onClose }: WalletAdjustDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  /** What stood there when the person decided on an amount. */
  const [seen] = useState(entries)
  const [typed, setTyped] = useState('')
  const amount = Math.trunc(typedNumber(typed))
  return (
    <ReasonConfirmDialog
      title={t('economy.wallet.adjustTitle')}
      description={t('economy.wallet.adjustLead')}
      confirmLabel={t('economy.wallet.adjust')}
      canConfirm={amount !== 0 && Math.abs(amount) <= ADJUSTMENT_MAX}
      onConfirm={(reason) =>
        write(() => adjustWallet(userId, { amount, reason }, seen), {
          done: t('economy.wallet.adjusted'),
          refresh: [staffQueryKeys.wallet(userId)],
        })
      }
      onClose={onClose}
    >
      <Input
        label={t('economy.wallet.amountField')}
        help={t('economy.wallet.amountHelp')}
        value={typed}
        // No number field of the browser: those count on when the dialog is scrolled, and read 12,5 as 125. A keyboard of
        // digits only has no minus on phones.
        autoComplete="off"
        autoFocus
        data-testid="staff-wallet-amount"
        onChange={({ target }) => setTyped(target.value)}
      />
    </ReasonConfirmDialog>
  )
}
