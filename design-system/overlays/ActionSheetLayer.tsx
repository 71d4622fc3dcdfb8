import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { ActionSheetRows } from '../components/ActionSheet/ActionSheetRows'
import type { MenuEntry, MenuItem } from '../components/Menu/entries'
import { SheetLayer } from './SheetLayer'

export interface ActionSheetLayerProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  items: readonly MenuEntry[]
  /** Title of the first page. */
  label?: string
  /** Shows the title of the first page, which is otherwise there for assistive technology only. */
  showTitle?: boolean
  /** Shown above the rows of the first page. */
  header?: ReactNode
  container?: HTMLElement | null
  'data-testid'?: string
}

interface Page {
  title: ReactNode
  entries: readonly MenuEntry[]
}

/** The list is in the sheet's scrolling body, which keeps its scroll position from page to page. */
const showFromTop = (list: HTMLElement | null) => {
  if (list?.parentElement) list.parentElement.scrollTop = 0
}

export function ActionSheetLayer({
  open,
  onOpenChange,
  items,
  label = '',
  showTitle = false,
  header,
  container,
  'data-testid': testId,
}: ActionSheetLayerProps) {
  const [pages, setPages] = useState<readonly Page[]>([])
  const chosen = useRef(false)
  const pressed = useRef(false)
  const page = pages.at(-1)
  const title = page?.title ?? label

  useLayoutEffect(() => {
    if (!open) return
    setPages([])
    chosen.current = false
    pressed.current = false
  }, [open])

  function choose(event: MouseEvent, entry: MenuItem) {
    // The rows can still be pressed while the sheet slides away.
    if (entry.disabled || chosen.current) return
    // When the finger is lifted after the long press that opened the sheet, it clicks the entry below it.
    const isByPointer = event.detail !== 0
    if (isByPointer && !pressed.current) return
    if (entry.items?.length) {
      setPages([...pages, { title: entry.label, entries: entry.items }])
      return
    }
    chosen.current = true
    onOpenChange(false)
    // On the next turn, so that the sheet begins to close before the action opens something of its own.
    setTimeout(() => entry.onSelect?.(), 0)
  }

  return (
    <SheetLayer
      open={open}
      onOpenChange={onOpenChange}
      title={title}
      hideTitle={!page && !showTitle}
      onBack={page && (() => setPages(pages.slice(0, -1)))}
      hideClose
      container={container}
      className="qv-actionsheet"
      data-testid={testId}
      onCloseAutoFocus={(event) => {
        if (chosen.current) event.preventDefault()
      }}
    >
      {!page && header != null && <div className="qv-actionsheet-header">{header}</div>}
      {/* The key gives each page a list of its own. */}
      <div
        key={pages.length}
        ref={showFromTop}
        role="group"
        aria-label={typeof title === 'string' ? title : undefined}
        className="qv-actionsheet-list"
        onPointerDownCapture={() => {
          pressed.current = true
        }}
      >
        <ActionSheetRows entries={page?.entries ?? items} onChoose={choose} />
      </div>
    </SheetLayer>
  )
}
