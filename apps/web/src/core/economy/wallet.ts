/** The ZEL balance of the signed-in person. */
import { create } from 'zustand'
import { onAccountChange } from '../account/accountReset'
import { api } from '../server/api'

interface WalletState {
  /** ZEL; null until loaded. */
  balance: number | null
  /** ZEL held back for now. */
  pending: number
}

interface WalletAnswer {
  balance: number
  pending: number
}

const UNKNOWN_WALLET: WalletState = { balance: null, pending: 0 }

export const useWalletStore = create<WalletState>()(() => UNKNOWN_WALLET)

/** Stores a balance that is newer than the answer to any running request. */
export function setWallet({ balance, pending }: WalletAnswer): void {
  hasNewerWallet = true
  useWalletStore.setState({ balance, pending })
}

let walletRequest: Promise<void> | null = null
/** Set when a newer balance arrives during a request, whose answer may be older. */
let hasNewerWallet = false
let walletOwners = 0

/** Asks the server for the balance; a failure leaves what is known. */
export function refreshWallet(): Promise<void> {
  hasNewerWallet = true
  walletRequest ??= loadWallet()
  return walletRequest
}

async function loadWallet(): Promise<void> {
  const owner = walletOwners
  try {
    let wallet: WalletAnswer
    do {
      hasNewerWallet = false
      wallet = await api.get<WalletAnswer>('/users/@me/wallet')
      // An answer for an account that is no longer signed in must be dropped.
      if (owner !== walletOwners) return
    } while (hasNewerWallet)
    setWallet(wallet)
  } catch {
    // The next refresh asks again.
  } finally {
    if (owner === walletOwners) walletRequest = null
  }
}

onAccountChange(() => {
  walletOwners++
  walletRequest = null
  useWalletStore.setState(UNKNOWN_WALLET)
})
