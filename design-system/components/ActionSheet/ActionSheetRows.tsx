/*
 * Turns menu entries into the rows of a sheet. Each cleaned entry takes the first form that fits:
 * separator, group heading, custom content, strip of chips or ordinary row. Chips and rows report
 * a click through the same `onChoose`, with the entry that was pressed, and keep no state of their
 * own.
 */
import type { MouseEvent, ReactNode } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import {
  cleanMenuEntries,
  isMenuGroup,
  isMenuItem,
  isMenuSeparator,
  type MenuEntry,
  type MenuItem,
} from '../Menu/entries'
import './ActionSheet.css'

type Choose = (event: MouseEvent, entry: MenuItem) => void

/** The entries of an action sheet. Without `onChoose` they are a picture of it. */
export function ActionSheetRows({ entries, onChoose }: { entries: readonly MenuEntry[]; onChoose?: Choose }) {
  return cleanMenuEntries(entries).map((entry, index) => {
    if (isMenuSeparator(entry)) return <div key={index} role="separator" className="qv-sheet-sep" />
    if (isMenuGroup(entry)) {
      return (
        <div key={index} className="qv-sheet-group">
          {entry.head}
        </div>
      )
    }
    if (!isMenuItem(entry)) return null
    // The id keeps a row's identity when entries before it come or go; the index only fills in
    // where there is none.
    const key = entry.id ?? index
    // Custom content wins over every item layout and is not given `onChoose`, so it handles its
    // own clicks.
    if (entry.render != null) {
      return (
        <div key={key} className="qv-sheet-custom">
          {entry.render}
        </div>
      )
    }
    if (entry.sheetLayout === 'row' && entry.items?.length) {
      return <ChipStrip key={key} entry={entry} items={entry.items} onChoose={onChoose} />
    }
    return <Row key={key} entry={entry} onChoose={onChoose} />
  })
}

/**
 * An `aria-label` takes only text; for any other node the attribute is left out.
 */
const asText = (label: ReactNode) => (typeof label === 'string' ? label : undefined)

/**
 * Shows the sub-entries side by side instead of behind a further level. Separators and groups
 * among them are dropped.
 */
function ChipStrip({ entry, items, onChoose }: { entry: MenuItem; items: readonly MenuEntry[]; onChoose?: Choose }) {
  return (
    <div role="group" aria-label={asText(entry.label)} className="qv-sheet-chips">
      {items.filter(isMenuItem).map((item, index) => (
        <button
          key={item.id ?? index}
          type="button"
          className="qv-sheet-chip"
          aria-label={asText(item.label)}
          disabled={item.disabled}
          onClick={(event) => onChoose?.(event, item)}
        >
          {item.icon ? <Icon name={item.icon} size={20} /> : <span aria-hidden="true">{item.label}</span>}
        </button>
      ))}
    </div>
  )
}

/**
 * `aria-disabled` leaves the button focusable and its click still calls `onChoose`, which
 * therefore has to look at `disabled` itself. Chips use the real attribute and send no click.
 */
function Row({ entry, onChoose }: { entry: MenuItem; onChoose?: Choose }) {
  const hasSub = Boolean(entry.items?.length)
  return (
    <button
      type="button"
      className={joinClassNames('qv-sheet-item', entry.danger && 'is-danger')}
      aria-disabled={entry.disabled || undefined}
      aria-haspopup={hasSub || undefined}
      aria-pressed={entry.checked}
      data-id={entry.id}
      onClick={(event) => onChoose?.(event, entry)}
    >
      {entry.icon ? <Icon name={entry.icon} size={20} /> : <span className="qv-sheet-item-pad" />}
      <span className="qv-sheet-item-label">{entry.label}</span>
      {rowMeta(entry, hasSub)}
    </button>
  )
}

/**
 * Only one thing fits at the end of a row, and the first match wins: a disabled, checked entry
 * with a hint shows the hint. A `meta` of 0 is still shown, as only null, undefined and false
 * count as absent.
 */
function rowMeta(entry: MenuItem, hasSub: boolean): ReactNode {
  const meta = (content: ReactNode, more = '') => <span className={`qv-sheet-item-meta${more}`}>{content}</span>
  if (hasSub) return meta(<Icon name="chevron-right" size={18} />)
  if (entry.disabled && entry.hint) return meta(entry.hint, ' qv-menu-hint')
  if (entry.checked) return meta(<Icon name="check" size={18} />)
  return entry.meta != null && entry.meta !== false && meta(entry.meta)
}
