import type { ReactNode } from 'react'

/** Whether the page in the shell's content area is still loading. */
export function isContentBusy(): boolean {
  return document.querySelector('.shell-content :is([aria-busy="true"], .boot)') !== null
}

/** The default for lists whose entries can be wrapped: it adds nothing. */
export function SlotPassThrough({ children }: { children: (slot: Record<string, never>) => ReactNode }): ReactNode {
  return children({})
}
