/*
 * Adds a context menu to its child. RightClickMenu opens a layer at the pointer, after a right
 * click or a held touch; LongPressMenu, used where the pointer is coarse, opens an action sheet.
 * Both attach their handlers through Target, which also merges in the props that the caller passed
 * for the child. Entries are resolved on opening, and if none remain the menu stays closed. The
 * layer comes from a kit that may arrive after the menu is opened, so it is drawn once both are
 * there.
 */
import {
  type MouseEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { useCoarsePointer } from '../../breakpoints'
import { createLongPress } from '../../gestures'
import { useLayerKit, useOpenState, usePendingDismiss, warmOverlayKit } from '../../overlayKit'
import type { LayerAnchor } from '../../overlays/PopoverLayer'
import { isOwnEvent } from '../../ownEvent'
import { ActionSheet } from '../ActionSheet/ActionSheet'
import { MergedChild, type TriggerProps } from '../MergedChild/MergedChild'
import { cleanMenuEntries, type MenuEntry, type MenuItems, resolveMenuItems } from './entries'

export interface ContextMenuProps extends TriggerProps {
  /** The entries, or a function that is called when the menu opens. */
  items: MenuItems
  children: ReactNode
  disabled?: boolean
  label?: string
  onOpenChange?: (open: boolean) => void
  /** Off: the child is wrapped in an element of its own that takes no part in layout. */
  asChild?: boolean
}

type OpenMenuProps = Omit<ContextMenuProps, 'disabled'>

/**
 * Applies to a held touch in RightClickMenu; the long press of the other menu keeps its own time.
 */
const HOLD_MS = 700
const VIBRATION_MS = 8

/**
 * A pen counts as touch, since `mouse` alone is excluded.
 */
export const isTouchPointer = (event: { pointerType: string }): boolean => event.pointerType !== 'mouse'

/** The menu of an element: at the pointer, or as an action sheet after a long press on touch-first devices. */
export function ContextMenu({ disabled = false, ...props }: ContextMenuProps) {
  const coarse = useCoarsePointer()
  if (disabled) {
    // The menu's own props are taken out, so that they do not end up on the child. With nothing
    // else left, the child is returned as it is.
    const { items: _items, label: _label, onOpenChange: _onOpenChange, asChild: _asChild, children, ...outer } = props
    return Object.keys(outer).length === 0 ? children : <MergedChild {...outer}>{children}</MergedChild>
  }
  return coarse ? <LongPressMenu {...props} /> : <RightClickMenu {...props} />
}

function Target({
  asChild,
  own,
  outer,
  children,
}: {
  asChild: boolean
  own: TriggerProps
  outer: TriggerProps
  children: ReactNode
}) {
  return (
    <MergedChild {...outer}>
      <MergedChild {...own}>{asChild ? children : <span style={{ display: 'contents' }}>{children}</span>}</MergedChild>
    </MergedChild>
  )
}

/**
 * A rectangle without size, in window coordinates like `clientX` and `clientY`, so a layer can
 * treat the point as an element.
 */
const anchorAt = (x: number, y: number): LayerAnchor => ({ getBoundingClientRect: () => new DOMRect(x, y, 0, 0) })

export function RightClickMenu({ items, children, label, onOpenChange, asChild = true, ...outer }: OpenMenuProps) {
  const [open, setOpen] = useOpenState(undefined, false, onOpenChange)
  const [anchor, setAnchor] = useState(() => anchorAt(0, 0))
  const anchorRef = useRef(anchor)
  anchorRef.current = anchor
  const holdTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const kit = useLayerKit(open, () => setOpen(false))
  // Covers the time between opening and the arrival of the kit, when there is no layer yet to
  // close.
  usePendingDismiss(open && !kit, () => setOpen(false))

  const cancelHold = () => clearTimeout(holdTimer.current)
  // A hold still running at unmounting would otherwise call `openAt` later.
  useEffect(() => () => clearTimeout(holdTimer.current), [])

  function openAt(x: number, y: number) {
    // Resolved here just to see whether anything remains; the layer receives `items` itself.
    if (cleanMenuEntries(resolveMenuItems(items)).length === 0) return
    warmOverlayKit()
    setAnchor(anchorAt(x, y))
    setOpen(true)
  }

  // A hold ends with the first movement, release or cancellation. A mouse starts no hold and so
  // stops none.
  const cancelTouchHold = (event: PointerEvent) => {
    if (!event.defaultPrevented && isTouchPointer(event)) cancelHold()
  }
  const own: TriggerProps = {
    'data-state': open ? 'open' : 'closed',
    style: { WebkitTouchCallout: 'none' },
    onContextMenu(event: MouseEvent) {
      // A prevented event has already been dealt with, for example by a menu further in.
      if (event.defaultPrevented || !isOwnEvent(event)) return
      // A browser may send this event during a held touch; the timer would then open the menu a
      // second time.
      cancelHold()
      openAt(event.clientX, event.clientY)
      // Also runs when there were no entries, so the browser's menu stays away then too.
      event.preventDefault()
    },
    onPointerDown(event: PointerEvent) {
      if (event.defaultPrevented || !isOwnEvent(event) || !isTouchPointer(event)) return
      const { clientX, clientY } = event
      cancelHold()
      // A new touch closes the open menu and, if held, opens it at the new place.
      setOpen(false)
      holdTimer.current = setTimeout(openAt, HOLD_MS, clientX, clientY)
    },
    onPointerMove: cancelTouchHold,
    onPointerUp: cancelTouchHold,
    onPointerCancel: cancelTouchHold,
  }

  return (
    <>
      <Target asChild={asChild} own={own} outer={outer}>
        {children}
      </Target>
      {kit && (
        <kit.ContextMenuLayer open={open} onOpenChange={setOpen} anchor={anchorRef} items={items} label={label} />
      )}
    </>
  )
}

export function LongPressMenu({ items, children, label = '', onOpenChange, asChild = true, ...outer }: OpenMenuProps) {
  const [open, setOpen] = useState(false)
  const [entries, setEntries] = useState<readonly MenuEntry[]>([])
  // Set from the first sign of a press until the sheet has closed: press and context menu event both ask to open.
  const opening = useRef(false)

  function openMenu() {
    if (opening.current) return
    // Built once for each opening and kept in state, so the sheet's entries do not change under
    // the finger.
    const built = resolveMenuItems(items)
    if (cleanMenuEntries(built).length === 0) return
    opening.current = true
    setEntries(built)
    setOpen(true)
    onOpenChange?.(true)
    // Not every browser can vibrate.
    navigator.vibrate?.(VIBRATION_MS)
  }
  // The press recogniser is created once, yet has to call the function of the latest rendering,
  // with its current `items` and `onOpenChange`. This ref leads it there.
  const latestOpen = useRef(openMenu)
  useLayoutEffect(() => {
    latestOpen.current = openMenu
  })
  const press = useMemo(() => createLongPress({ onLongPress: () => latestOpen.current() }), [])
  useEffect(() => () => press.cancel(), [press])

  const own: TriggerProps = {
    style: { WebkitTouchCallout: 'none', WebkitUserSelect: 'none', userSelect: 'none' },
    onPointerDown(event) {
      if (isOwnEvent(event)) press.down(event)
    },
    onPointerMove: (event) => press.move(event),
    onPointerUp: () => press.up(),
    onPointerCancel: () => press.cancel(),
    onContextMenu(event) {
      if (!isOwnEvent(event)) return
      event.preventDefault()
      // The press came first and has opened the sheet; just the browser's menu had to be
      // prevented.
      if (opening.current) return
      // Here the event came first, so the press must not ask to open later.
      press.cancel()
      openMenu()
    },
    // Listens in the capture phase, before the child's own click handlers, so that the click
    // ending a long press does not also activate the child.
    onClickCapture(event) {
      if (!isOwnEvent(event) || !press.consumeClick()) return
      event.preventDefault()
      event.stopPropagation()
    },
  }

  return (
    <>
      <Target asChild={asChild} own={own} outer={outer}>
        {children}
      </Target>
      <ActionSheet
        open={open}
        onOpenChange={(next) => {
          // Closing sets this back to false; without that the menu could open just once.
          opening.current = next
          setOpen(next)
          onOpenChange?.(next)
        }}
        items={entries}
        label={label}
        data-testid="action-sheet"
      />
    </>
  )
}
