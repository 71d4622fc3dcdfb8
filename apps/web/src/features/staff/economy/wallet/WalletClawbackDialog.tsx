import type { Snowflake } from '@kelva/contract/records'
import type { StaffLedgerEntry } from '@kelva/contract/staff/economy'
import { formatStaffNumber, ReasonConfirmDialog, staffQueryKeys, useStaffI18n, useStaffWrite } from '../../kit'
import { takeBackEarning } from '../api'
import { earnedBy } from './ledger'

interface WalletClawbackDialogProps {
  userId: Snowflake
  entry: StaffLedgerEntry
  onClose: () => void
}

/** Takes back the amount of one earning, even if the user has spent it. */
export function WalletClawbackDialog({ userId, entry, onClose }: WalletClawbackDialogProps) {
  const { t, lang } = useStaffI18n()
  const write = useStaffWrite()
  return (
    <ReasonConfirmDialog
      title={t('economy.wallet.clawbackTitle')}
      description={t('economy.wallet.clawbackLead', { amount: formatStaffNumber(earnedBy(entry), lang) })}
      confirmLabel={t('economy.wallet.clawback')}
      destructive
      isOnce
      onConfirm={(reason) =>
        write(() => takeBackEarning(entry.id, reason), {
          done: t('economy.wallet.clawedBack'),
          refresh: [staffQueryKeys.wallet(userId)],
        })
      }
      onClose={onClose}
    />
  )
}
