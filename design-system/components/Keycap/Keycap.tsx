/*
 * Draws the keys of a keyboard shortcut side by side.
 */
import type { ReactNode } from 'react'
import { joinClassNames } from '../../joinClassNames'
import './Keycap.css'

export interface KeycapProps {
  keys?: readonly string[]
  /** A single key, drawn in place of `keys`. */
  children?: ReactNode
  className?: string
}

/**
 * Only null or undefined children fall back to the list, so a child of 0 is drawn. The index is
 * the React key because keys may repeat.
 */
export function Keycap({ keys = [], children, className }: KeycapProps) {
  return (
    <span className={joinClassNames('qv-keys', className)}>
      {children != null ? (
        <kbd className="qv-key">{children}</kbd>
      ) : (
        keys.map((key, index) => (
          <kbd key={index} className="qv-key">
            {key}
          </kbd>
        ))
      )}
    </span>
  )
}
