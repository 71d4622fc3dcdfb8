import { onAccountChange } from '../account/accountReset'

const STORED_KEY = 'kelva.historyAddresses'

/** The addresses of the history's entries. They are stored in the tab, since phones often load a page again. */
const addresses: (string | null)[] = readStored()
onAccountChange(() => {
  addresses.length = 0
  store()
})

function readStored() {
  try {
    return JSON.parse(sessionStorage.getItem(STORED_KEY) ?? '[]')
  } catch {
    return []
  }
}

function store(): void {
  try {
    sessionStorage.setItem(STORED_KEY, JSON.stringify(addresses))
  } catch {
    // Without storage, closing what was open during a reload costs one more press of Back.
  }
}

/** The router numbers the entries that belong to the application. */
export const historyIndex = (): number => window.history.state?.idx ?? 0

export const previousAddress = (): string | null => addresses[historyIndex() - 1] ?? null

/** Notes the address of the current entry: null for pages outside the signed-in frame, where it may contain a token. */
export function noteAddress(address: string | null): void {
  if (addresses[historyIndex()] === address) return
  addresses[historyIndex()] = address
  store()
}
