/*
 * Draws menu entries in place as plain markup, with the roles of a menu but no handlers, focus or
 * open state. Entries are taken in the order given and are not passed through `cleanMenuEntries`,
 * so a separator appears wherever the list has one. The inside of each item row comes from
 * `MenuItemContent`.
 */
import type { CSSProperties } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { isMenuGroup, isMenuItem, isMenuSeparator, type MenuEntry } from './entries'
import { MenuItemContent } from './MenuItemContent'

export interface MenuListProps {
  items?: readonly MenuEntry[]
  className?: string
  style?: CSSProperties
}

/** A menu as a picture: drawn in place, without behaviour. */
export function MenuList({ items = [], className, style }: MenuListProps) {
  return (
    <div role="menu" className={joinClassNames('qv-menu', className)} style={style}>
      {items.map((entry, index) => {
        // Separators and headings have no id, so their position serves as the key.
        if (isMenuSeparator(entry)) return <div key={index} role="separator" className="qv-menu-sep" />
        if (isMenuGroup(entry)) {
          return (
            <div key={index} className="qv-menu-head">
              {entry.head}
            </div>
          )
        }
        // Null, false and undefined end here, which lets callers write conditions inline. They
        // still count in `index`, so the keys of later entries stay the same when a condition
        // flips.
        if (!isMenuItem(entry)) return null
        return (
          // biome-ignore lint/a11y/useFocusableInteractive: a picture of a menu has nothing to focus
          <div
            key={entry.id ?? index}
            role="menuitem"
            aria-disabled={entry.disabled || undefined}
            className={joinClassNames(
              'qv-menu-item',
              entry.danger && 'is-danger',
              entry.hover && 'is-hover',
              entry.disabled && 'is-disabled',
            )}
          >
            <MenuItemContent it={entry} hasSub={Boolean(entry.items?.length)} />
          </div>
        )
      })}
    </div>
  )
}
