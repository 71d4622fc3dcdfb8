/*
 * Renders an empty span that assistive technology skips. Its measures are inline styles, and
 * `style` is spread after them, so its entries win.
 */
import type { CSSProperties } from 'react'
import { joinClassNames } from '../../joinClassNames'
import './Skeleton.css'

export interface SkeletonProps {
  w?: number | string
  h?: number | string
  /** Corner radius. */
  r?: number | string
  /**
   * Wins over `r`. Only equal `w` and `h` give a circle; otherwise 50% makes an ellipse.
   */
  circle?: boolean
  style?: CSSProperties
  className?: string
}

/** Holds the place of content that is still loading. */
export function Skeleton({ w = '100%', h = 12, r, circle = false, style, className }: SkeletonProps) {
  return (
    <span
      aria-hidden="true"
      className={joinClassNames('qv-skel', className)}
      style={{ width: w, height: h, borderRadius: circle ? '50%' : r, ...style }}
    />
  )
}
