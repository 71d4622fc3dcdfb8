import { type PointerEvent, type ReactNode, useContext, useEffect, useId, useMemo, useRef } from 'react'
import { loadedOverlayKit, useLayerKit, useOpenState, warmOverlayKit } from '../../overlayKit'
import type { LayerAlign, LayerSide } from '../../overlays/PopoverLayer'
import { isOwnEvent } from '../../ownEvent'
import { MergedChild, type TriggerProps } from '../MergedChild/MergedChild'
import { createTooltipTiming, OPEN_DELAY_MS, SKIP_WINDOW_MS, TooltipContext, type TooltipProviderProps } from './timing'

/** Announces on the document that a tooltip opens, so that any other one closes. */
export const TOOLTIP_OPEN = 'tooltip.open'

export type TooltipState = 'closed' | 'delayed-open' | 'instant-open'

export function TooltipProvider({
  delayDuration = OPEN_DELAY_MS,
  skipDelayDuration = SKIP_WINDOW_MS,
  children,
}: TooltipProviderProps) {
  const skipTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const timing = useMemo(
    () => createTooltipTiming(delayDuration, skipDelayDuration, skipTimer),
    [delayDuration, skipDelayDuration],
  )
  useEffect(() => () => clearTimeout(skipTimer.current), [])
  return <TooltipContext.Provider value={timing}>{children}</TooltipContext.Provider>
}

export interface TooltipCoreProps extends TriggerProps {
  /** The element that has the tooltip. */
  children: ReactNode
  content: ReactNode
  open?: boolean
  onOpenChange?: (open: boolean) => void
  side?: LayerSide
  align?: LayerAlign
  sideOffset?: number
  collisionPadding?: number
  /** Classes of the tooltip, not of the trigger. */
  className?: string
  /** Off where the trigger is described by the same text already. */
  describes?: boolean
  /** Describes the tooltip in plain text, in place of its content. */
  'aria-label'?: string
}

const DOES_SOMETHING = 'a[href], button, input, select, textarea, summary, label, [role="button"], [role="menuitem"]'

/** Whether a press on the trigger has no effect, as where it is disabled or only shows something. */
const isIdle = (trigger: Element) =>
  trigger.matches(':disabled, [aria-disabled="true"]') || !trigger.matches(DOES_SOMETHING)

/**
 * Opens a tooltip on hover and on keyboard focus, and by a tap where that does nothing else: fingers cannot hover, and the
 * tooltip may tell why something is blocked. Until it first opens it costs its trigger a few handlers and nothing
 * else. Further properties go to the trigger, so that a menu or popover can have the same trigger.
 */
export function TooltipCore({
  children,
  content,
  open: openProp,
  onOpenChange,
  side = 'top',
  align = 'center',
  sideOffset = 6,
  collisionPadding = 8,
  className,
  describes = true,
  'aria-label': label,
  ...outer
}: TooltipCoreProps) {
  const timing = useContext(TooltipContext)
  const contentId = useId()
  const trigger = useRef<HTMLElement>(null)
  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const openedAfterDelay = useRef(false)
  const pointerPressed = useRef(false)
  const hoverHandled = useRef(false)
  /** The last press came from a finger and found the tooltip closed. */
  const opensByTap = useRef(false)

  const [open, setOpen] = useOpenState(openProp, false, (next) => {
    if (next) {
      timing.onOpen()
      document.dispatchEvent(new CustomEvent(TOOLTIP_OPEN))
    } else timing.onClose()
    onOpenChange?.(next)
  })
  const kit = useLayerKit(open)
  const state: TooltipState = !open ? 'closed' : openedAfterDelay.current ? 'delayed-open' : 'instant-open'

  useEffect(() => () => clearTimeout(openTimer.current), [])

  function openNow() {
    clearTimeout(openTimer.current)
    openedAfterDelay.current = false
    setOpen(true)
  }
  function openAfterDelay() {
    clearTimeout(openTimer.current)
    openTimer.current = setTimeout(() => {
      openedAfterDelay.current = true
      setOpen(true)
    }, timing.delayDuration)
  }
  function close() {
    clearTimeout(openTimer.current)
    setOpen(false)
  }

  const own: TriggerProps = {
    ref: trigger,
    'aria-describedby': open && describes ? contentId : undefined,
    'data-state': state,
    onPointerMove(event: PointerEvent) {
      if (event.defaultPrevented || !isOwnEvent(event) || event.pointerType === 'touch') return
      if (hoverHandled.current || timing.isPointerInTransitRef.current) return
      hoverHandled.current = true
      warmOverlayKit()
      if (timing.isOpenDelayedRef.current) openAfterDelay()
      else openNow()
    },
    onPointerLeave(event: PointerEvent) {
      // Lifting a finger also fires this event.
      if (event.defaultPrevented || event.pointerType === 'touch') return
      // With the layer there, its corridor decides whether leaving closes the tooltip.
      if (loadedOverlayKit()) clearTimeout(openTimer.current)
      else close()
      hoverHandled.current = false
    },
    onPointerDown(event: PointerEvent) {
      if (event.defaultPrevented) return
      opensByTap.current = !open && event.pointerType === 'touch'
      if (open) close()
      pointerPressed.current = true
      document.addEventListener('pointerup', () => (pointerPressed.current = false), { once: true })
    },
    // Disabled elements get no click.
    onPointerUp(event: PointerEvent) {
      if (!event.defaultPrevented && opensByTap.current && isIdle(event.currentTarget)) openNow()
      else opensByTap.current = false
    },
    onFocus(event) {
      if (event.defaultPrevented || !isOwnEvent(event) || pointerPressed.current) return
      // A menu that was used by pointer also returns the focus here, but that must not open the hint.
      if (event.currentTarget.matches(':focus-visible')) openNow()
    },
    onBlur(event) {
      if (!event.defaultPrevented) close()
    },
    onClick(event) {
      // This click belongs to the tap that has just opened the tooltip.
      if (!event.defaultPrevented && !opensByTap.current) close()
      opensByTap.current = false
    },
  }

  return (
    <>
      <MergedChild {...outer}>
        <MergedChild {...own}>{children}</MergedChild>
      </MergedChild>
      {kit && (
        <kit.TooltipLayer
          open={open}
          state={state}
          contentId={contentId}
          trigger={trigger}
          onClose={close}
          onPointerInTransitChange={timing.onPointerInTransitChange}
          disableHoverableContent={false}
          side={side}
          align={align}
          sideOffset={sideOffset}
          collisionPadding={collisionPadding}
          className={className}
          aria-label={label}
        >
          {content}
        </kit.TooltipLayer>
      )}
    </>
  )
}
