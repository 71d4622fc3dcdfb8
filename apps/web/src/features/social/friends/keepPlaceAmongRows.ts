import { usedKeyboardLast } from '@kelva/ui'

/**
 * Rows leave their list when what was asked of them is done, and take the focus with them. The function that this gives,
 * called afterwards, puts whoever works by keyboard on the next row, or on the list's tab when there is none.
 */
export function keepPlaceAmongRows(control: Element): () => void {
  const panel = control.closest('[role="tabpanel"]')
  const rows = [...(panel?.querySelectorAll('[role="listitem"]') ?? [])]
  const index = rows.findIndex((row) => row.contains(control))
  const neighbours = [...rows.slice(index + 1), ...rows.slice(0, index).reverse()]
  return () => {
    if (control.isConnected || document.activeElement !== document.body || !usedKeyboardLast()) return
    const next = neighbours.find((row) => row.isConnected)?.querySelector('button')
    const tab = document.getElementById(panel?.getAttribute('aria-labelledby') ?? '')
    ;(next ?? tab)?.focus()
  }
}
