import { type Breakpoint, joinClassNames, Sheet, type SheetProps, useBreakpoint } from '@kelva/ui'
import { type ReactNode, useEffect, useRef } from 'react'
import { asideModeFor } from '../core/frame/layoutState'
import { isLayerOpen } from './parts/isLayerOpen'
import './shell.css'

interface ShellAsideProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  label: string
  children: ReactNode
  /** The narrowest layout in which the panel is part of the page. */
  minInline?: Breakpoint
  sheetSize?: SheetProps['size']
  className?: string
  /** The panel brings its own title and close button. */
  ownHeader?: boolean
}

/** A side panel of a page: beside it where there is room, above it elsewhere. */
export function ShellAside({
  open,
  onOpenChange,
  label,
  children,
  minInline = 'wide',
  sheetSize = 'tall',
  className,
  ownHeader = false,
}: ShellAsideProps) {
  const mode = asideModeFor(useBreakpoint(), minInline)
  useEscape(open && mode === 'overlay', () => onOpenChange(false))

  if (mode === 'inline') return open && children
  if (mode === 'overlay') {
    return open && <div className={joinClassNames('shell-aside-overlay', className)}>{children}</div>
  }
  return (
    <Sheet
      open={open}
      onOpenChange={onOpenChange}
      title={label}
      hideTitle={mode === 'drawer' || ownHeader}
      hideClose={ownHeader}
      side={mode === 'drawer' ? 'right' : 'bottom'}
      size={sheetSize}
      className={joinClassNames('shell-aside-sheet', className)}
      bodyClassName="shell-aside-sheet-body"
    >
      {children}
    </Sheet>
  )
}

function useEscape(enabled: boolean, close: () => void) {
  const latest = useRef(close)
  useEffect(() => {
    latest.current = close
  })
  useEffect(() => {
    if (!enabled) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.defaultPrevented || isLayerOpen()) return
      event.preventDefault()
      latest.current()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [enabled])
}
