/*
 * Turns menu entries into the rows of a floating Radix menu and sets the focus when such a menu
 * opens. An entry with entries of its own becomes a submenu, which draws them with the same
 * function, so menus can be nested to any depth.
 */
import * as Menu from '@radix-ui/react-menu'
import { type ReactNode, useState } from 'react'
import { isMenuGroup, isMenuItem, isMenuSeparator, type MenuEntry, type MenuItem } from '../components/Menu/entries'
import { MenuItemContent } from '../components/Menu/MenuItemContent'
import { joinClassNames } from '../joinClassNames'
import { usedKeyboardLast } from '../overlayKit'

/** The rows of a floating menu, drawn as given. */
export function renderMenuEntries(entries: readonly MenuEntry[]): ReactNode[] {
  return entries.map((entry, index) => {
    if (isMenuSeparator(entry)) return <Menu.Separator key={index} className="qv-menu-sep" />
    if (isMenuGroup(entry)) {
      return (
        <Menu.Label key={index} className="qv-menu-head">
          {entry.head}
        </Menu.Label>
      )
    }
    if (!isMenuItem(entry)) return null
    // Without an id the position is the key, so a row's state, such as an open submenu, stays with
    // the position when entries move.
    const key = entry.id ?? index
    if (entry.render != null) {
      return (
        // The control keeps its keys: typing must neither move the highlight nor look for an item.
        <div key={key} className="qv-menu-custom" onKeyDown={(event) => event.stopPropagation()}>
          {entry.render}
        </div>
      )
    }
    // An empty list does not count as a submenu; such an entry becomes an ordinary row.
    if (entry.items?.length) return <Submenu key={key} entry={entry} items={entry.items} />
    const row = {
      className: joinClassNames('qv-menu-item', entry.danger && 'is-danger', entry.disabled && 'is-disabled'),
      disabled: entry.disabled,
      title: entry.disabled ? entry.hint : undefined,
      // The event is not passed on, so an entry cannot prevent its default, and choosing it closes
      // the menu.
      onSelect: () => entry.onSelect?.(),
      children: <MenuItemContent it={entry} />,
    }
    // Only a missing `checked` makes a plain row; `false` draws a checkbox that is off.
    if (entry.checked === undefined) return <Menu.Item key={key} {...row} />
    return <Menu.CheckboxItem key={key} checked={entry.checked} {...row} />
  })
}

function Submenu({ entry, items }: { entry: MenuItem; items: readonly MenuEntry[] }) {
  const [open, setOpen] = useState(false)
  return (
    <Menu.Sub open={open} onOpenChange={setOpen}>
      <Menu.SubTrigger
        className={joinClassNames('qv-menu-item', entry.danger && 'is-danger')}
        disabled={entry.disabled}
      >
        <MenuItemContent it={entry} hasSub />
      </Menu.SubTrigger>
      <Menu.Portal>
        <Menu.SubContent className="qv-menu qv-menu--floating" sideOffset={6} collisionPadding={8}>
          {renderMenuEntries(items)}
        </Menu.SubContent>
      </Menu.Portal>
    </Menu.Sub>
  )
}

/** A menu opened by key begins at its first item; one opened by pointer highlights what the pointer is on. */
export function enterMenu(event: Event) {
  event.preventDefault()
  if (!usedKeyboardLast()) return
  const menu = event.currentTarget as Element | null
  // The prefix also matches checkbox rows, whose role is `menuitemcheckbox`. Disabled rows are
  // skipped, and if no row is left the focus does not move.
  menu?.querySelector<HTMLElement>('[role^="menuitem"]:not([data-disabled])')?.focus({ preventScroll: true })
}
