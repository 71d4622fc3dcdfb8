import { Input } from '@kelva/ui'
import { useState } from 'react'
import type { Snowflake } from '../../../../core/records'
import { ReasonConfirmDialog, staffQueryKeys, typedNumber, useStaffI18n, useStaffWrite } from '../../kit'
import { adjustWallet } from '../api'

const ADJUSTMENT_MAX = 1_000_000

/** Gives somebody ZEL, or takes it with a minus. */
export function WalletAdjustDialog({ userId, onClose }: { userId: Snowflake; onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const [typed, setTyped] = useState('')
  const amount = Math.trunc(typed === '' ? Number.NaN : typedNumber(typed))
  return (
    <ReasonConfirmDialog
      title={t('economy.wallet.adjustTitle')}
      description={t('economy.wallet.adjustLead')}
      confirmLabel={t('economy.wallet.adjust')}
      canConfirm={amount !== 0 && Math.abs(amount) <= ADJUSTMENT_MAX}
      onConfirm={(reason) =>
        write(() => adjustWallet(userId, amount, reason), {
          done: t('economy.wallet.adjusted'),
          refresh: [staffQueryKeys.wallet(userId)],
        })
      }
      onClose={onClose}
    >
      <Input
        type="number"
        label={t('economy.wallet.amountField')}
        help={t('economy.wallet.amountHelp')}
        value={typed}
        min={-ADJUSTMENT_MAX}
        max={ADJUSTMENT_MAX}
        // Without this the browser refuses 12.9, of which 12 count.
        step="any"
        autoFocus
        data-testid="staff-wallet-amount"
        onChange={({ target }) => setTyped(target.value)}
      />
    </ReasonConfirmDialog>
  )
}
