import type { ReactNode } from 'react'
import { Keycap } from '../Keycap/Keycap'
import { MergedChild } from '../MergedChild/MergedChild'
import { TooltipCore, type TooltipCoreProps } from './TooltipCore'
import './Tooltip.css'

export interface TooltipProps
  extends Omit<TooltipCoreProps, 'className' | 'open' | 'onOpenChange' | 'sideOffset' | 'collisionPadding'> {
  /** A key combination, shown after the content. */
  keys?: readonly string[]
  disabled?: boolean
}

/** A short hint for a control, the usual look of a tooltip. */
export function Tooltip({ content, keys, side, align, disabled = false, children, ...rest }: TooltipProps) {
  if (disabled) {
    const { 'aria-label': _, ...outer } = rest
    return Object.keys(outer).length === 0 ? children : <MergedChild {...outer}>{children}</MergedChild>
  }
  return (
    <TooltipCore
      {...rest}
      side={side}
      align={align}
      sideOffset={6}
      collisionPadding={8}
      className="qv-tip qv-tip--floating"
      content={
        <>
          {content}
          {keys && <Keycap keys={keys} />}
        </>
      }
    >
      {children}
    </TooltipCore>
  )
}

/** A tooltip drawn in place, without a trigger. */
export function TooltipBubble({ keys, children }: { keys?: readonly string[]; children?: ReactNode }) {
  return (
    <span role="tooltip" className="qv-tip">
      {children}
      {keys && <Keycap keys={keys} />}
    </span>
  )
}
