/*
 * Places an open tooltip in a portal beside its trigger and decides when to ask for it to close.
 * The owner holds the open state, and the content, mounted only while that is true, calls onClose
 * when another tooltip opens, when something around the trigger scrolls, on a dismissal such as
 * Escape, or when the pointer strays. For the last case a hook draws a corridor between trigger
 * and tooltip each time the pointer leaves one of them, and tests later moves against it.
 */
import { DismissableLayer } from '@radix-ui/react-dismissable-layer'
import * as Popper from '@radix-ui/react-popper'
import { Portal } from '@radix-ui/react-portal'
import { type CSSProperties, type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { TOOLTIP_OPEN, type TooltipState } from '../components/Tooltip/TooltipCore'
import { hoverCorridor, isInside, type Point } from './hoverCorridor'
import type { LayerAlign, LayerSide } from './PopoverLayer'

export interface TooltipLayerProps {
  open: boolean
  state: TooltipState
  contentId: string
  trigger: RefObject<HTMLElement | null>
  onClose: () => void
  /**
   * Gets true when the pointer leaves the trigger or the tooltip, and false when it arrives,
   * strays, or the listeners are removed.
   */
  onPointerInTransitChange: (inTransit: boolean) => void
  disableHoverableContent?: boolean
  side?: LayerSide
  align?: LayerAlign
  sideOffset?: number
  collisionPadding?: number
  className?: string
  'aria-label'?: string
  children?: ReactNode
}

/** Our own names for the values that the positioning library measures. */
const MEASURES = {
  '--qv-layer-origin': 'var(--radix-popper-transform-origin)',
  '--qv-layer-available-width': 'var(--radix-popper-available-width)',
  '--qv-layer-available-height': 'var(--radix-popper-available-height)',
  '--qv-layer-trigger-width': 'var(--radix-popper-anchor-width)',
  '--qv-layer-trigger-height': 'var(--radix-popper-anchor-height)',
} as CSSProperties

export function TooltipLayer({ open, trigger, ...content }: TooltipLayerProps) {
  return (
    <Popper.Root>
      <Popper.Anchor virtualRef={trigger} />
      {open && (
        <Portal asChild>
          <TooltipContent {...content} trigger={trigger} />
        </Portal>
      )}
    </Popper.Root>
  )
}

function TooltipContent({
  state,
  contentId,
  trigger,
  onClose,
  onPointerInTransitChange,
  disableHoverableContent = false,
  side = 'top',
  align = 'center',
  sideOffset = 6,
  collisionPadding = 8,
  className,
  'aria-label': label,
  children,
}: Omit<TooltipLayerProps, 'open'>) {
  // Held in state and not in a ref, so that attaching the element renders again and gives
  // useCorridor something to listen on.
  const [content, setContent] = useState<HTMLElement | null>(null)
  // Renewed in each render, so the listeners call the current onClose without being added again
  // whenever the owner passes a new function.
  const close = useRef(onClose)
  close.current = onClose

  useEffect(() => {
    const onOtherOpens = () => close.current()
    const onScroll = (event: Event) => {
      // Only a scroll of something that contains the trigger can carry it away from the tooltip; a
      // list scrolling elsewhere changes nothing.
      if (event.target instanceof Node && event.target.contains(trigger.current)) close.current()
    }
    document.addEventListener(TOOLTIP_OPEN, onOtherOpens)
    // Scroll events of inner elements do not bubble, so the window hears them only in the capture
    // phase. The removal must name the same phase.
    window.addEventListener('scroll', onScroll, { capture: true })
    return () => {
      document.removeEventListener(TOOLTIP_OPEN, onOtherOpens)
      window.removeEventListener('scroll', onScroll, { capture: true })
    }
  }, [trigger])

  useCorridor(disableHoverableContent ? null : content, trigger, close, onPointerInTransitChange)

  // Focus that moves elsewhere does not dismiss the tooltip, as its event is prevented. With a
  // label, the role and the id go to the hidden span instead of the box, so contentId stands on
  // one element only.
  return (
    <DismissableLayer
      asChild
      disableOutsidePointerEvents={false}
      onFocusOutside={(event) => event.preventDefault()}
      onDismiss={onClose}
    >
      <Popper.Content
        ref={setContent}
        side={side}
        align={align}
        sideOffset={sideOffset}
        collisionPadding={collisionPadding}
        className={className}
        data-state={state}
        style={MEASURES}
        {...(!label && { role: 'tooltip', id: contentId })}
      >
        {children}
        {label && (
          <span role="tooltip" id={contentId} className="qv-sr">
            {label}
          </span>
        )}
      </Popper.Content>
    </DismissableLayer>
  )
}

/** Keeps the tooltip open while the pointer travels between the trigger and the tooltip. */
function useCorridor(
  content: HTMLElement | null,
  triggerRef: RefObject<HTMLElement | null>,
  close: RefObject<() => void>,
  onPointerInTransitChange: (inTransit: boolean) => void,
) {
  // Runs again when the content element or onPointerInTransitChange changes. Its cleanup drops a
  // corridor in use, so a callback that is new in each render would end the transit early.
  useEffect(() => {
    const trigger = triggerRef.current
    if (!trigger || !content) return
    let corridor: Point[] | null = null

    const clear = () => {
      corridor = null
      onPointerInTransitChange(false)
    }
    const leaveTowards = (to: HTMLElement) => (event: PointerEvent) => {
      const from = event.currentTarget as HTMLElement
      const exit = { x: event.clientX, y: event.clientY }
      // Both boxes are measured at the moment of leaving, so the corridor fits where the elements
      // are now.
      corridor = hoverCorridor(exit, from.getBoundingClientRect(), to.getBoundingClientRect())
      onPointerInTransitChange(true)
    }
    const onMove = (event: PointerEvent) => {
      if (!corridor) return
      const target = event.target as Node | null
      // Arriving at either element ends the transit and keeps the tooltip. Only a move that is
      // over neither and outside the corridor closes it.
      if (trigger.contains(target) || content.contains(target)) clear()
      else if (!isInside({ x: event.clientX, y: event.clientY }, corridor)) {
        clear()
        close.current()
      }
    }
    const leaveTrigger = leaveTowards(content)
    const leaveContent = leaveTowards(trigger)
    trigger.addEventListener('pointerleave', leaveTrigger)
    content.addEventListener('pointerleave', leaveContent)
    document.addEventListener('pointermove', onMove)
    return () => {
      trigger.removeEventListener('pointerleave', leaveTrigger)
      content.removeEventListener('pointerleave', leaveContent)
      document.removeEventListener('pointermove', onMove)
      // Without this the owner would go on believing that the pointer is in transit after the
      // tooltip has gone.
      clear()
    }
  }, [content, triggerRef, close, onPointerInTransitChange])
}
