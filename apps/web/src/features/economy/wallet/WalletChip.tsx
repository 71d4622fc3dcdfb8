/*
 * Shows the balance on a button and mounts the wallet dialog only while it is open. The store's
 * balance, which events keep current, goes before the answer of the wallet query.
 */
import { useState } from 'react'
import { useWalletStore } from '../../../core/economy/wallet'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { useWallet } from '../api'
import { useMarketText } from '../useMarketText'
import { ZelGem } from './ZelGem'
import './wallet.css'

const WalletDialog = lazyComponent(() => import('./WalletDialog').then((module) => module.WalletDialog), ['market'])

/** The user's balance; a click opens the wallet. */
export function WalletChip() {
  const { t, n } = useMarketText()
  const [isOpen, setIsOpen] = useState(false)
  const { data: wallet } = useWallet()
  const known = useWalletStore((store) => store.balance)
  // A stored balance of 0 still counts, since `??` falls through to the query only on null or
  // undefined.
  const balance = known ?? wallet?.balance
  // The dash stands until either source has a balance.
  const value = balance === undefined ? '—' : n(balance)
  return (
    <>
      <button
        type="button"
        className="eco-wallet-chip"
        aria-label={t('wallet.open', { value })}
        onPointerEnter={WalletDialog.preload}
        onClick={() => setIsOpen(true)}
      >
        <ZelGem />
        {t('zel', { value })}
      </button>
      {isOpen && <WalletDialog onClose={() => setIsOpen(false)} />}
    </>
  )
}
