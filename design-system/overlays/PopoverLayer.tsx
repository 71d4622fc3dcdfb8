import * as Popover from '@radix-ui/react-popover'
import { type ReactNode, type RefObject, useRef } from 'react'
import { joinClassNames } from '../joinClassNames'
import { usedKeyboardLast } from '../overlayKit'
import { keepOpenForComposing } from './composingEscape'
import { rememberOpener } from './focusReturn'
import { keepOpenForToast } from './insideToast'
import './PopoverLayer.css'

/** What a layer can be placed against: an element, or an object that tells its rectangle whenever it is asked. */
export type LayerAnchor = Pick<Element, 'getBoundingClientRect'> & {
  /** The element that such an object represents. A press on it is not outside of the layer. */
  contextElement?: Element
  /** What people who use the keyboard come back to, where it is not the anchor itself. */
  returnsTo?: Element | null
}
export type LayerSide = 'top' | 'right' | 'bottom' | 'left'
export type LayerAlign = 'start' | 'center' | 'end'

export interface PopoverLayerProps {
  open: boolean
  onOpenChange?: (open: boolean) => void
  trigger: RefObject<LayerAnchor | null>
  contentId?: string
  side?: LayerSide
  align?: LayerAlign
  sideOffset?: number
  /** Distance kept from the window's edges. */
  collisionPadding?: number
  className?: string
  label?: string
  /** Whether the focus moves into the popover when it opens. */
  initialFocus?: 'content' | 'none'
  children?: ReactNode
}

export function PopoverLayer({
  open,
  onOpenChange,
  trigger,
  contentId,
  side = 'bottom',
  align = 'start',
  sideOffset = 8,
  collisionPadding = 8,
  className,
  label,
  initialFocus = 'content',
  children,
}: PopoverLayerProps) {
  const leftOutside = useRef(false)
  const pressedOutside = useRef(false)
  const triggerElement = () => {
    const element = trigger.current?.contextElement ?? trigger.current
    return element instanceof HTMLElement ? element : null
  }

  return (
    <Popover.Root open={open} onOpenChange={onOpenChange}>
      <Popover.Anchor virtualRef={trigger} />
      <Popover.Portal>
        <Popover.Content
          ref={(layer) => rememberOpener(layer, triggerElement())}
          id={contentId}
          aria-label={label}
          className={joinClassNames('qv-popover', className)}
          side={side}
          align={align}
          sideOffset={sideOffset}
          collisionPadding={collisionPadding}
          onOpenAutoFocus={initialFocus === 'none' ? (event) => event.preventDefault() : undefined}
          onEscapeKeyDown={keepOpenForComposing}
          onInteractOutside={(event) => {
            if (keepOpenForToast(event)) return
            leftOutside.current = true
            const byPointer = event.detail.originalEvent.type === 'pointerdown'
            if (byPointer) pressedOutside.current = true
            // The trigger's own click toggles the popover.
            if (triggerElement()?.contains(event.target as Node)) event.preventDefault()
            else if (!byPointer && pressedOutside.current) event.preventDefault()
          }}
          onCloseAutoFocus={(event) => {
            event.preventDefault()
            const place = usedKeyboardLast() ? trigger.current?.returnsTo : null
            if (!leftOutside.current) (place instanceof HTMLElement ? place : triggerElement())?.focus()
            leftOutside.current = false
            pressedOutside.current = false
          }}
        >
          {children}
        </Popover.Content>
      </Popover.Portal>
    </Popover.Root>
  )
}
