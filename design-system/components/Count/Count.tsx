/*
 * Draws a count as a small badge. With a label it takes the image role, so assistive technology
 * reads the label in place of the bare number.
 */
import type { ReactNode } from 'react'
import { joinClassNames } from '../../joinClassNames'
import './Count.css'

export interface CountProps {
  children?: ReactNode
  /** The neutral look, for counts that ask for nothing. */
  quiet?: boolean
  label?: string
  className?: string
}

export function Count({ children, quiet = false, label, className }: CountProps) {
  return (
    <span
      className={joinClassNames('qv-count', quiet && 'qv-count--quiet', className)}
      {...(label && { role: 'img', 'aria-label': label })}
    >
      {children}
    </span>
  )
}
