import { useEffect } from 'react'
import { useLocation } from 'react-router'

/** The addresses of the history's entries, as far as this page has seen them. */
const addresses: string[] = []

/** The router numbers the entries that belong to the application. */
export const historyIndex = (): number => window.history.state?.idx ?? 0

export const previousAddress = (): string | undefined => addresses[historyIndex() - 1]

export function useHistoryAddresses(): void {
  const { pathname, search } = useLocation()
  useEffect(() => {
    addresses[historyIndex()] = pathname + search
  }, [pathname, search])
}
