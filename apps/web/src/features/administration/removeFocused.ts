import { flushSync } from 'react-dom'

/**
 * Takes an entry out of a block's list and gives the focus to the entry that takes its place, so that whoever works by
 * keyboard stays where they are. `selector` finds what has the focus in each entry.
 */
export function removeFocused(selector: string, remove: () => void): void {
  const focused = document.activeElement
  const block = focused?.closest('.cs-block')
  const entries = () => [...(block?.querySelectorAll<HTMLElement>(selector) ?? [])]
  const place = entries().indexOf(focused as HTMLElement)
  flushSync(remove)
  if (!block || place < 0) return
  const next = entries()[place] ?? entries().at(-1) ?? block.querySelector<HTMLElement>(':is(input, button):enabled')
  next?.focus()
}
