import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'
import { TooltipCore, TooltipProvider } from '../Tooltip/TooltipCore'

export interface RailContextValue {
  /** True while entries of the rail are dragged: no hover card opens then. */
  suppressPreview: boolean
}

/** Provided by the rail, and by the code that drags its entries. */
export const RailContext = createContext<RailContextValue | null>(null)

const OPEN_DELAY_MS = 250
const SKIP_WINDOW_MS = 300

/** The timing of hover cards; entries outside a rail bring their own. */
export function RailTipTiming({ children }: { children: ReactNode }) {
  if (useContext(RailContext)) return children
  return (
    <TooltipProvider delayDuration={OPEN_DELAY_MS} skipDelayDuration={SKIP_WINDOW_MS}>
      {children}
    </TooltipProvider>
  )
}

interface RailTipProps {
  /** The card's addition to the entry's name, in plain text. */
  label: string
  content: ReactNode
  /** The entry that has the card. */
  children: ReactNode
}

/** The hover card at the side of a rail entry. */
export function RailTip({ label, content, children }: RailTipProps) {
  const suppressed = useContext(RailContext)?.suppressPreview ?? false
  const [open, setOpen] = useState(false)
  useEffect(() => {
    if (suppressed) setOpen(false)
  }, [suppressed])
  return (
    <TooltipCore
      open={open && !suppressed}
      onOpenChange={(next) => setOpen(next && !suppressed)}
      side="right"
      align="center"
      sideOffset={14}
      collisionPadding={8}
      className="qv-railtip qv-railtip--floating"
      aria-label={label}
      // The card's own description would be read a second time, after the entry's.
      describes={false}
      aria-description={label}
      content={content}
    >
      {children}
    </TooltipCore>
  )
}
