/*
 * Shows the wallet in a modal: its present state above, its ledger below. The two halves read
 * separate queries, so the history can load, fail or be retried while the balance stays in view.
 * The state half mixes the wallet query with the live store, and the history half flattens its
 * pages into rows whose wording comes from the ledger helpers. Closing goes through the caller,
 * which owns the open state.
 */
import type { LedgerEntry } from '@kelva/contract/market'
import { Button, EmptyState, Modal, Skeleton } from '@kelva/ui'
import { Link } from 'react-router'
import { useWalletStore } from '../../../core/economy/wallet'
import { siteLink } from '../../../core/host/siteLinks'
import { formatTime } from '../../../core/texts/format'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useWallet, useWalletHistory } from '../api'
import { useMarketText } from '../useMarketText'
import { canAppeal, ledgerAmount, ledgerLabel } from './ledger'
import { ZelGem } from './ZelGem'
import './wallet.css'

/** The user's balance, pending amounts, and the history. */
export function WalletDialog({ onClose }: { onClose: () => void }) {
  const { t } = useMarketText()
  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={t('wallet.title')}
      description={t('wallet.notMoney')}
    >
      <WalletState onLeave={onClose} />
      <WalletHistory />
    </Modal>
  )
}

/**
 * The link to the earning page calls `onLeave`, because navigating alone would leave the modal
 * open over the new page.
 */
function WalletState({ onLeave }: { onLeave: () => void }) {
  const { t, n, date } = useMarketText()
  const { data: wallet } = useWallet()
  const live = useWalletStore()
  // Nothing shows before the query answers, even if the store already has a balance: the caps and
  // the expiring amount come from the query alone.
  if (!wallet) return null
  // Events change only the store, and the chip beside the dialog shows the store's balance.
  const { balance, pending } = live.balance === null ? wallet : { balance: live.balance, pending: live.pending }
  // These two are as old as the last answer of the query, while the balance above them can be
  // newer.
  const { expiring, caps } = wallet
  return (
    <div className="eco-wallet">
      <p className="eco-wallet-balance qv-t-h1">
        <ZelGem size={26} />
        {t('zel', { value: n(balance) })}
      </p>
      {pending !== 0 && <p className="qv-t-label qv-c-2">{t('wallet.pending', { value: n(pending) })}</p>}
      {expiring && (
        <p className="qv-t-sm qv-c-2">{t('wallet.expiring', { value: n(expiring.amount), date: date(expiring.at) })}</p>
      )}
      <p className="qv-t-sm qv-c-3">
        {t('wallet.caps', {
          daily: n(caps.daily.used),
          dailyCap: n(caps.daily.cap),
          weekly: n(caps.weekly.used),
          weeklyCap: n(caps.weekly.cap),
        })}
      </p>
      <Link to="/market/earn" className="qv-btn qv-btn--secondary qv-btn--sm" onClick={onLeave}>
        {t('wallet.howToEarn')}
      </Link>
    </div>
  )
}

function WalletHistory() {
  const { t } = useMarketText()
  const history = useWalletHistory()
  // The list is empty both before the first answer and for a wallet without entries, so the empty
  // state below also checks `history.data`.
  const entries = history.data?.pages.flatMap((page) => page.entries) ?? []
  return (
    <section className="eco-ledger" aria-labelledby="wallet-history" aria-busy={history.isPending}>
      <h3 id="wallet-history" className="qv-t-h3">
        {t('wallet.history')}
      </h3>
      {history.isPending && <Skeleton h={120} r={12} />}
      {history.isLoadingError && (
        <EmptyState
          kind="server-error"
          size={80}
          headingLevel={4}
          action={
            <Button size="sm" variant="secondary" onClick={() => void history.refetch()}>
              {t('retry')}
            </Button>
          }
        />
      )}
      {history.data && entries.length === 0 && (
        <EmptyState kind="no-messages" size={80} title={t('wallet.empty')} description={null} headingLevel={3} />
      )}
      {entries.length > 0 && (
        <ul>
          {entries.map((entry) => (
            <LedgerRow key={entry.id} entry={entry} />
          ))}
        </ul>
      )}
      <LoadMore byPress query={history} label={t('more')} />
    </section>
  )
}

/**
 * The label, the amount and the right to appeal are worked out separately from the same entry. A
 * CLAWBACK with an amount of 0 and a pending amount of -50 shows the held wording with -50, and
 * the appeal link.
 */
function LedgerRow({ entry }: { entry: LedgerEntry }) {
  const { t, date, lang } = useMarketText()
  return (
    <li>
      <span className="eco-ledger-what">
        <span className="qv-t-label qv-truncate">{ledgerLabel(t, entry)}</span>
        <time className="qv-t-caption qv-c-3" dateTime={entry.createdAt}>
          {`${date(entry.createdAt)} ${formatTime(new Date(entry.createdAt), lang)}`}
        </time>
      </span>
      {canAppeal(entry) && (
        <a className="qv-link" href={siteLink('help', lang)} target="_blank" rel="noopener noreferrer">
          {t('wallet.appeal')}
        </a>
      )}
      <span className={entry.amount < 0 ? 'eco-ledger-amount is-minus' : 'eco-ledger-amount'}>
        {ledgerAmount(t, entry)}
      </span>
    </li>
  )
}
