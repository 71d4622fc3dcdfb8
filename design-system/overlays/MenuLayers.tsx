import * as Menu from '@radix-ui/react-menu'
import { type RefObject, useRef } from 'react'
import { type MenuItems, resolveMenuItems } from '../components/Menu/entries'
import { useFocusReturn } from './focusReturn'
import { keepOpenForToast } from './insideToast'
import { enterMenu, renderMenuEntries } from './menuEntries'
import type { LayerAlign, LayerAnchor, LayerSide } from './PopoverLayer'

interface MenuLayerProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  anchor: RefObject<LayerAnchor | null>
  items: MenuItems
  label?: string
}

export interface DropdownLayerProps extends MenuLayerProps {
  trigger: RefObject<HTMLElement | null>
  triggerId: string
  contentId: string
  side?: LayerSide
  align?: LayerAlign
}

export function DropdownLayer({
  open,
  onOpenChange,
  anchor,
  trigger,
  triggerId,
  contentId,
  side = 'bottom',
  align = 'start',
  label,
  items,
}: DropdownLayerProps) {
  const leftOutside = useRef(false)
  return (
    <Menu.Root open={open} onOpenChange={onOpenChange} modal={false}>
      <Menu.Anchor virtualRef={anchor} />
      <Menu.Portal>
        <Menu.Content
          id={contentId}
          aria-labelledby={triggerId}
          aria-label={label}
          className="qv-menu qv-menu--floating"
          side={side}
          align={align}
          sideOffset={6}
          collisionPadding={8}
          onEntryFocus={enterMenu}
          onInteractOutside={(event) => {
            if (!keepOpenForToast(event)) leftOutside.current = true
          }}
          onCloseAutoFocus={(event) => {
            event.preventDefault()
            if (!leftOutside.current) trigger.current?.focus()
            leftOutside.current = false
          }}
        >
          {open && renderMenuEntries(resolveMenuItems(items))}
        </Menu.Content>
      </Menu.Portal>
    </Menu.Root>
  )
}

/** The greatest width of a menu, with its distance to the window's edge. */
const ROOM_PX = 350

/** Below the pointer, where a menu may be pushed sideways, if neither side of it has room for one. */
function sideOf(pointer: LayerAnchor | null): LayerSide {
  const x = pointer?.getBoundingClientRect().left ?? 0
  return Math.max(x, innerWidth - x) < ROOM_PX ? 'bottom' : 'right'
}

export function ContextMenuLayer({ open, onOpenChange, anchor, items, label }: MenuLayerProps) {
  const leftOutside = useRef(false)
  const { layerRef, returnFocus } = useFocusReturn(open)
  return (
    <Menu.Root open={open} onOpenChange={onOpenChange} modal={false}>
      <Menu.Anchor virtualRef={anchor} />
      <Menu.Portal>
        <Menu.Content
          ref={layerRef}
          aria-label={label}
          className="qv-menu qv-menu--floating"
          side={sideOf(anchor.current)}
          align="start"
          sideOffset={2}
          collisionPadding={8}
          onEntryFocus={enterMenu}
          onInteractOutside={(event) => {
            if (!keepOpenForToast(event) && !event.defaultPrevented) leftOutside.current = true
          }}
          onCloseAutoFocus={(event) => {
            if (leftOutside.current) event.preventDefault()
            else returnFocus(event)
            leftOutside.current = false
          }}
        >
          {open && renderMenuEntries(resolveMenuItems(items))}
        </Menu.Content>
      </Menu.Portal>
    </Menu.Root>
  )
}
