/*
 * Opens content from a trigger element, as a floating layer or, on a mobile layout, as a sheet.
 * Both variants merge their click handler and ARIA state into the caller's trigger through
 * MergedChild and hold the open state in useOpenState, controlled or not. The floating one draws
 * its layer from an overlay kit that may not be there yet when the trigger is pressed, so being
 * open and showing content are separate steps.
 */
import { type ReactNode, useId, useRef } from 'react'
import { useMobileLayout } from '../../breakpoints'
import { joinClassNames } from '../../joinClassNames'
import { useLayerKit, useOpenState, usePendingDismiss, warmOverlayKit } from '../../overlayKit'
import type { LayerAlign, LayerSide } from '../../overlays/PopoverLayer'
import { isOwnEvent } from '../../ownEvent'
import { MergedChild, type TriggerProps } from '../MergedChild/MergedChild'
import { Sheet } from '../Sheet/Sheet'

export interface PopoverProps extends Omit<TriggerProps, 'className'> {
  /** The element that opens it. Further properties go to it too, so that it can also have a tooltip. */
  trigger: ReactNode
  /** The content. */
  children: ReactNode
  side?: LayerSide
  align?: LayerAlign
  sideOffset?: number
  open?: boolean
  onOpenChange?: (open: boolean) => void
  /** Classes of the content. */
  className?: string
  /** The accessible name of the content. */
  label?: string
}

/** Content that floats beside its trigger. */
export function Popover({
  trigger,
  children,
  side = 'bottom',
  align = 'start',
  sideOffset = 8,
  open: openProp,
  onOpenChange,
  className,
  label,
  ...outer
}: PopoverProps) {
  const [open, setOpen] = useOpenState(openProp, false, onOpenChange)
  const contentId = useId()
  // Shared by the layer and by the dismissal that runs before the layer exists.
  const triggerRef = useRef<HTMLElement>(null)
  const kit = useLayerKit(open, () => setOpen(false))
  // While the popover is open but the kit is still missing, there is no layer that could close it.
  // This covers that gap and stops as soon as the kit is there.
  usePendingDismiss(open && !kit, () => setOpen(false), triggerRef)

  return (
    <>
      <MergedChild {...outer}>
        <MergedChild
          ref={triggerRef}
          type="button"
          aria-haspopup="dialog"
          aria-expanded={open}
          aria-controls={open ? contentId : undefined}
          data-state={open ? 'open' : 'closed'}
          onClick={(event) => {
            // A trigger's own handler can keep the popover shut with preventDefault. Events that
            // are not the trigger's own are ignored too, or they would toggle it.
            if (event.defaultPrevented || !isOwnEvent(event)) return
            warmOverlayKit()
            // Toggles from the current state, so a press while the kit is still missing closes it
            // again.
            setOpen((current) => !current)
          }}
        >
          {trigger}
        </MergedChild>
      </MergedChild>
      {kit && (
        <kit.PopoverLayer
          open={open}
          onOpenChange={setOpen}
          trigger={triggerRef}
          contentId={contentId}
          side={side}
          align={align}
          sideOffset={sideOffset}
          className={className}
          label={label}
        >
          {children}
        </kit.PopoverLayer>
      )}
    </>
  )
}

/**
 * Takes side, align and sideOffset out of the props although a sheet has no use for them; left in
 * outer, they would be passed on to the trigger. It is a component of its own with its own open
 * state, so a switch of layout mounts the other variant anew.
 */
function SheetPopover({
  trigger,
  children,
  open: openProp,
  onOpenChange,
  className,
  label = '',
  side: _side,
  align: _align,
  sideOffset: _sideOffset,
  ...outer
}: PopoverProps) {
  const [open, setOpen] = useOpenState(openProp, false, onOpenChange)
  return (
    <>
      <MergedChild {...outer}>
        <MergedChild
          aria-haspopup="dialog"
          aria-expanded={open}
          data-state={open ? 'open' : 'closed'}
          onClick={(event) => {
            if (!event.defaultPrevented && isOwnEvent(event)) setOpen((current) => !current)
          }}
        >
          {trigger}
        </MergedChild>
      </MergedChild>
      <Sheet
        open={open}
        onOpenChange={setOpen}
        title={label}
        hideTitle
        className={joinClassNames('qv-popover-sheet', className)}
      >
        {children}
      </Sheet>
    </>
  )
}

/** A popover, which phones show as a sheet at the bottom of the window. */
export const ResponsivePopover = (props: PopoverProps) =>
  useMobileLayout() ? <SheetPopover {...props} /> : <Popover {...props} />
