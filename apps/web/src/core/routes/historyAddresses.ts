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

const pathOf = (address = '') => address.split('?')[0]

/** How many steps lead back out of all pages below `path` to the one at the address, or 0 if another one comes before. */
export function stepsOut(path: string, address: string): number {
  let index = historyIndex()
  while (addresses[index]?.startsWith(path)) index--
  return pathOf(addresses[index] ?? undefined) === pathOf(address) ? historyIndex() - index : 0
}

/** Notes the address of the current entry: null for pages outside the signed-in frame, where it may contain a token. */
export function noteAddress(address: string | null): void {
  if (addresses[historyIndex()] === address) return
  addresses[historyIndex()] = address
  store()
}
