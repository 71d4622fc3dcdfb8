/*
 * Opens one list of entries from an element of the caller, either as a layer anchored to that
 * element or as an action sheet. Both variants keep their open state in `useOpenState` and nest
 * two `MergedChild` wrappers, the inner one with the menu's own properties and the outer one with
 * whatever a surrounding wrapper passed in. On an event the child's handler therefore runs first,
 * then the menu's, then the outer one. The floating variant can be open before its layer is drawn,
 * because the layer waits for the kit. It hands `items` on unresolved, while the sheet variant
 * resolves them itself.
 */
import { type KeyboardEvent, type PointerEvent, type ReactNode, useId, useRef, useState } from 'react'
import { useLayerKit, useOpenState, usePendingDismiss, warmOverlayKit } from '../../overlayKit'
import type { LayerAlign, LayerSide } from '../../overlays/PopoverLayer'
import { isOwnEvent } from '../../ownEvent'
import { ActionSheet } from '../ActionSheet/ActionSheet'
import { MergedChild, type TriggerProps } from '../MergedChild/MergedChild'
import { type MenuEntry, type MenuItems, resolveMenuItems } from './entries'

export interface ActionSheetMenuProps extends TriggerProps {
  items: MenuItems
  /** The element that opens the menu. */
  children: ReactNode
  label?: string
  open?: boolean
  onOpenChange?: (open: boolean) => void
}

export interface DropdownMenuProps extends ActionSheetMenuProps {
  side?: LayerSide
  align?: LayerAlign
}

/** A floating menu under its trigger. */
export function DropdownMenu({
  items,
  children,
  side = 'bottom',
  align = 'start',
  label,
  open: openProp,
  onOpenChange,
  ...outer
}: DropdownMenuProps) {
  const [open, setOpen] = useOpenState(openProp, false, onOpenChange)
  const id = useId()
  const trigger = useRef<HTMLElement>(null)
  const kit = useLayerKit(open, () => setOpen(false))
  // Covers the gap in which the state is already open but `kit` is still missing, so no layer is
  // there to handle dismissal. The condition turns false as soon as the kit arrives or the menu
  // closes.
  usePendingDismiss(open && !kit, () => setOpen(false), trigger)

  const triggerId = `${id}-trigger`
  const contentId = `${id}-menu`
  const own: TriggerProps = {
    ref: trigger,
    type: 'button',
    id: triggerId,
    'aria-haspopup': 'menu',
    'aria-expanded': open,
    'aria-controls': open ? contentId : undefined,
    'data-state': open ? 'open' : 'closed',
    onPointerDown(event: PointerEvent) {
      // The child's handler has run by now, so it can keep the menu shut with `preventDefault`.
      // Ctrl with the primary button is left out because it asks for the context menu on macOS.
      if (event.defaultPrevented || !isOwnEvent(event) || event.button !== 0 || event.ctrlKey) return
      warmOverlayKit()
      setOpen(!open)
      // Otherwise the trigger would take the focus from the menu.
      if (!open) event.preventDefault()
    },
    onKeyDown(event: KeyboardEvent) {
      if (event.defaultPrevented || !isOwnEvent(event)) return
      // Enter and Space toggle, while ArrowDown only opens and leaves an open menu open. Other
      // keys return before the default is cancelled, so Tab and typing keep working.
      if (event.key === 'Enter' || event.key === ' ') setOpen(!open)
      else if (event.key === 'ArrowDown') setOpen(true)
      else return
      event.preventDefault()
    },
  }

  return (
    <>
      <MergedChild {...outer}>
        <MergedChild {...own}>{children}</MergedChild>
      </MergedChild>
      {kit && (
        <kit.DropdownLayer
          open={open}
          onOpenChange={setOpen}
          anchor={trigger}
          trigger={trigger}
          triggerId={triggerId}
          contentId={contentId}
          side={side}
          align={align}
          label={label}
          items={items}
        />
      )}
    </>
  )
}

/** The same entries as a sheet at the bottom of the window, for phones. */
export function ActionSheetMenu({
  items,
  children,
  label = '',
  open: openProp,
  onOpenChange,
  ...outer
}: ActionSheetMenuProps) {
  const [open, setOpen] = useOpenState(openProp, false, onOpenChange)
  const entries = useEntriesOfOpening(open, items)
  return (
    <>
      <MergedChild {...outer}>
        <MergedChild
          aria-haspopup="dialog"
          aria-expanded={open}
          data-state={open ? 'open' : 'closed'}
          onClick={(event) => {
            // Runs after the child's own click handler, which can cancel the event to keep the
            // sheet as it is.
            if (!event.defaultPrevented && isOwnEvent(event)) setOpen(!open)
          }}
        >
          {children}
        </MergedChild>
      </MergedChild>
      <ActionSheet open={open} onOpenChange={setOpen} items={entries} label={label} />
    </>
  )
}

/** Entries that are built on opening stay as they were built, also while the sheet plays its exit. */
function useEntriesOfOpening(open: boolean, items: MenuItems): readonly MenuEntry[] {
  // Starts as closed, so a sheet that is mounted open still builds its entries in the first
  // render.
  const [built, setBuilt] = useState<{ open: boolean; entries: readonly MenuEntry[] }>({ open: false, entries: [] })
  // A plain array bypasses the state, so changes to it show even while the sheet is open.
  if (typeof items !== 'function') return items
  if (built.open === open) return built.entries
  // Setting state during render makes React render again at once, and the comparison above ends
  // that loop because `built.open` then equals `open`. On closing, the old entries are carried
  // over; the next opening calls the function again.
  const next = { open, entries: open ? resolveMenuItems(items) : built.entries }
  setBuilt(next)
  return next.entries
}
