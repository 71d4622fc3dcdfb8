import type { Snowflake } from '@kelva/contract/records'
import type { StaffLedgerEntry, StaffWallet } from '@kelva/contract/staff/economy'
import { Badge, Button } from '@kelva/ui'
import { useState } from 'react'
import { useGatewayStore } from '../../../../core/realtime/store'
import { RelativeTime } from '../../../../shell/parts/dates'
import {
  formatStaffDate,
  formatStaffNumber,
  MISSING,
  StaffData,
  StaffFactList,
  StaffPanel,
  StaffTable,
  useStaffI18n,
  useStaffPermission,
} from '../../kit'
import { useStaffWallet } from '../api'
import { useRuleName } from '../useRuleName'
import { earningsToTakeBack } from './ledger'
import { WalletAdjustDialog } from './WalletAdjustDialog'
import { WalletClawbackDialog } from './WalletClawbackDialog'

const ENTRIES_SHOWN = 20
const VOICE_DAYS_SHOWN = 7

/** One person's ZEL. Nobody can change their own. */
export function WalletPanel({ userId }: { userId: Snowflake }) {
  const { t } = useStaffI18n()
  const isOwn = useGatewayStore(({ me }) => me?.id === userId)
  const canAdjust = useStaffPermission('economy.adjust') && !isOwn
  const query = useStaffWallet(userId)
  const [dialog, setDialog] = useState<'adjust' | StaffLedgerEntry | null>(null)
  const close = () => setDialog(null)
  return (
    <StaffPanel
      title={t('economy.wallet.title')}
      titleId="staff-user-wallet"
      testId="staff-user-wallet"
      actions={
        canAdjust &&
        query.data && (
          <Button
            size="sm"
            variant="secondary"
            icon="edit"
            data-testid="staff-wallet-adjust"
            onClick={() => setDialog('adjust')}
          >
            {t('economy.wallet.adjust')}
          </Button>
        )
      }
    >
      <StaffData query={query} rows={2}>
        {(wallet) => (
          <>
            <WalletFacts wallet={wallet} />
            <Ledger entries={wallet.entries} onTakeBack={canAdjust ? setDialog : undefined} />
          </>
        )}
      </StaffData>
      {dialog === 'adjust' && query.data && (
        <WalletAdjustDialog userId={userId} entries={query.data.entries} onClose={close} />
      )}
      {dialog && dialog !== 'adjust' && <WalletClawbackDialog userId={userId} entry={dialog} onClose={close} />}
    </StaffPanel>
  )
}

function WalletFacts({ wallet }: { wallet: StaffWallet }) {
  const { t, lang } = useStaffI18n()
  const { balance, pending, lots, voiceDays, openRiskFlags, risk, referrals } = wallet
  const count = (value: number) => formatStaffNumber(value, lang)
  const [firstLot] = lots
  const balanceText = <span data-testid="staff-wallet-balance">{count(balance)}</span>
  const riskText = <span data-testid="staff-wallet-risk">{risk ? <RiskScore {...risk} /> : MISSING}</span>
  const voice = voiceDays
    .slice(0, VOICE_DAYS_SHOWN)
    .map(({ day, activeMinutes }) => `${day.slice(5)}: ${activeMinutes}`)
  return (
    <StaffFactList
      rows={[
        [t('economy.wallet.balance'), balanceText],
        [t('economy.wallet.pending'), count(pending)],
        [
          t('economy.wallet.lots'),
          firstLot
            ? t('economy.wallet.lotsValue', {
                value: count(lots.length),
                date: formatStaffDate(firstLot.expiresAt, lang),
              })
            : MISSING,
        ],
        [t('economy.wallet.voice'), voice.join(' · ') || MISSING],
        [t('economy.wallet.risk'), count(openRiskFlags)],
        [t('economy.wallet.riskScore'), riskText],
        [t('economy.wallet.referrals'), t('economy.wallet.referralsValue', { ...referrals })],
      ]}
    />
  )
}

function RiskScore({ score, factors }: NonNullable<StaffWallet['risk']>) {
  const { t } = useStaffI18n()
  const parts = Object.entries(factors).map(
    ([name, points]) => `${t(`economy.riskFactors.${name}`, { defaultValue: name })} +${points}`,
  )
  return [t('economy.wallet.riskValue', { score }), parts.join(', ')].filter(Boolean).join(' · ')
}

interface LedgerProps {
  entries: readonly StaffLedgerEntry[]
  onTakeBack?: (entry: StaffLedgerEntry) => void
}

function Ledger({ entries, onTakeBack }: LedgerProps) {
  const { t, lang } = useStaffI18n()
  const ruleName = useRuleName()
  const count = (value: number) => formatStaffNumber(value, lang)
  if (entries.length === 0) return <p className="qv-t-sm qv-c-3">{t('economy.wallet.empty')}</p>
  const takeable = earningsToTakeBack(entries)
  return (
    <StaffTable
      label={t('economy.wallet.title')}
      columns={[
        { label: t('economy.wallet.when') },
        { label: t('economy.wallet.type') },
        { label: t('economy.wallet.amount'), numeric: true },
        { label: t('economy.wallet.after'), numeric: true },
        ...(onTakeBack ? [{ label: t('economy.wallet.clawback'), hidden: true }] : []),
      ]}
    >
      {entries.slice(0, ENTRIES_SHOWN).map((entry) => {
        const { id, type, createdAt, ruleCode, reason, amount, pendingAmount, balanceAfter } = entry
        return (
          <tr key={id}>
            <td>
              <RelativeTime date={createdAt} />
            </td>
            <td>
              <span className="staff-cell">
                <Badge>{t(`economy.ledger.${type}`, { defaultValue: type })}</Badge>{' '}
                {ruleCode ? ruleName(ruleCode) : reason}
              </span>
            </td>
            <td className="is-numeric">
              {count(amount)}
              {pendingAmount !== 0 && ` / ${t('economy.wallet.pendingShort', { value: count(pendingAmount) })}`}
            </td>
            <td className="is-numeric">{count(balanceAfter)}</td>
            {onTakeBack && (
              <td>
                {takeable.has(id) && (
                  <span className="staff-cell">
                    <Button
                      size="sm"
                      variant="ghost"
                      data-testid="staff-wallet-clawback"
                      onClick={() => onTakeBack(entry)}
                    >
                      {t('economy.wallet.clawback')}
                    </Button>
                  </span>
                )}
              </td>
            )}
          </tr>
        )
      })}
    </StaffTable>
  )
}
