import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { Icon } from '../components/Icon/Icon'
import {
  cleanMenuEntries,
  isMenuGroup,
  isMenuItem,
  isMenuSeparator,
  type MenuEntry,
  type MenuItem,
} from '../components/Menu/entries'
import { joinClassNames } from '../joinClassNames'
import { SheetLayer } from './SheetLayer'
import './ActionSheetLayer.css'

export interface ActionSheetLayerProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  items: readonly MenuEntry[]
  /** Title of the first page. */
  label?: string
  /** Shows the title of the first page, which is otherwise there for assistive technology only. */
  showTitle?: boolean
  /** Stands above the rows of the first page. */
  header?: ReactNode
  container?: HTMLElement | null
  'data-testid'?: string
}

interface Page {
  title: ReactNode
  entries: readonly MenuEntry[]
}

/** The list stands in the sheet's scrolling body, which keeps its place from page to page. */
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
    // A finger that lifts after the long press that opened the sheet clicks whatever came to lie under it.
    const isByPointer = event.detail !== 0
    if (isByPointer && !pressed.current) return
    if (entry.items?.length) {
      setPages([...pages, { title: entry.label, entries: entry.items }])
      return
    }
    chosen.current = true
    onOpenChange(false)
    // On the next turn, so that the sheet is on its way out before the action opens something of its own.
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
        {cleanMenuEntries(page?.entries ?? items).map((entry, index) => {
          if (isMenuSeparator(entry)) return <div key={index} role="separator" className="qv-sheet-sep" />
          if (isMenuGroup(entry)) {
            return (
              <div key={index} className="qv-sheet-group">
                {entry.head}
              </div>
            )
          }
          if (!isMenuItem(entry)) return null
          const key = entry.id ?? index
          if (entry.render != null) {
            return (
              <div key={key} className="qv-sheet-custom">
                {entry.render}
              </div>
            )
          }
          if (entry.sheetLayout === 'row' && entry.items?.length) {
            return <ChipStrip key={key} entry={entry} items={entry.items} onChoose={choose} />
          }
          return <Row key={key} entry={entry} onChoose={choose} />
        })}
      </div>
    </SheetLayer>
  )
}

type Choose = (event: MouseEvent, entry: MenuItem) => void

const asText = (label: ReactNode) => (typeof label === 'string' ? label : undefined)

function ChipStrip({ entry, items, onChoose }: { entry: MenuItem; items: readonly MenuEntry[]; onChoose: Choose }) {
  return (
    <div role="group" aria-label={asText(entry.label)} className="qv-sheet-chips">
      {items.filter(isMenuItem).map((item, index) => (
        <button
          key={item.id ?? index}
          type="button"
          className="qv-sheet-chip"
          aria-label={asText(item.label)}
          disabled={item.disabled}
          onClick={(event) => onChoose(event, item)}
        >
          {item.icon ? <Icon name={item.icon} size={20} /> : <span aria-hidden="true">{item.label}</span>}
        </button>
      ))}
    </div>
  )
}

function Row({ entry, onChoose }: { entry: MenuItem; onChoose: Choose }) {
  const hasSub = Boolean(entry.items?.length)
  return (
    <button
      type="button"
      className={joinClassNames('qv-sheet-item', entry.danger && 'is-danger')}
      aria-disabled={entry.disabled || undefined}
      aria-haspopup={hasSub || undefined}
      aria-pressed={entry.checked}
      data-id={entry.id}
      onClick={(event) => onChoose(event, entry)}
    >
      {entry.icon ? <Icon name={entry.icon} size={20} /> : <span className="qv-sheet-item-pad" />}
      <span className="qv-sheet-item-label">{entry.label}</span>
      {rowMeta(entry, hasSub)}
    </button>
  )
}

function rowMeta(entry: MenuItem, hasSub: boolean): ReactNode {
  const meta = (content: ReactNode, more = '') => <span className={`qv-sheet-item-meta${more}`}>{content}</span>
  if (hasSub) return meta(<Icon name="chevron-right" size={18} />)
  if (entry.disabled && entry.hint) return meta(entry.hint, ' qv-menu-hint')
  if (entry.checked) return meta(<Icon name="check" size={18} />)
  return entry.meta != null && entry.meta !== false && meta(entry.meta)
}
