import type { ReactNode } from 'react'
import type { IconName } from '../../icons'

export interface MenuHeading {
  head: ReactNode
}

export interface MenuItem {
  id?: string
  label?: ReactNode
  icon?: IconName
  /** Key names, shown as key caps. */
  keys?: readonly string[]
  /** Short text at the end; for a disabled item, the reason. */
  hint?: string
  /** Draws a submenu chevron without `items`, for previews. */
  sub?: boolean
  checked?: boolean
  meta?: ReactNode
  danger?: boolean
  disabled?: boolean
  /** Shows the row as hovered in a static list. */
  hover?: boolean
  /** A submenu. */
  items?: readonly MenuEntry[]
  /** A control of the caller, drawn in place of the row. */
  render?: ReactNode
  /** `row`: an action sheet shows the sub-items as a strip of round buttons. */
  sheetLayout?: 'row'
  onSelect?: () => void
  head?: undefined
}

/** One entry of any menu; empty values are skipped, so that lists can be written with conditions inline. */
export type MenuEntry = '-' | MenuHeading | MenuItem | null | false | undefined
/** A menu's entries, or a function that builds them when the menu opens. */
export type MenuItems = readonly MenuEntry[] | (() => readonly MenuEntry[])

export const isMenuSeparator = (entry: MenuEntry): entry is '-' => entry === '-'
export const isMenuGroup = (entry: MenuEntry): entry is MenuHeading =>
  typeof entry === 'object' && entry !== null && 'head' in entry && entry.head !== undefined
export const isMenuItem = (entry: MenuEntry): entry is MenuItem =>
  typeof entry === 'object' && entry !== null && !isMenuGroup(entry)

export const resolveMenuItems = (items: MenuItems): readonly MenuEntry[] =>
  typeof items === 'function' ? items() : items

/** The entries that are drawn: no skipped ones, and separators only between entries. */
export function cleanMenuEntries(entries: readonly MenuEntry[]): MenuEntry[] {
  const kept: MenuEntry[] = []
  for (const entry of entries) {
    if (!entry) continue
    if (isMenuSeparator(entry) && (kept.length === 0 || isMenuSeparator(kept.at(-1)))) continue
    kept.push(entry)
  }
  if (isMenuSeparator(kept.at(-1))) kept.pop()
  return kept
}
