import type { CSSProperties } from 'react'
import { hueRotationFor } from '../../identityTint'
import { joinClassNames } from '../../joinClassNames'
import { initialsOf } from '../../locale'
import './Avatar.css'

interface InitialsProps {
  /** Wins over the initials of the name. */
  text?: string
  name?: string
  /** What the tint is chosen by; without it there is none. */
  seed?: string
  fontSize: number
  className?: string
  style?: CSSProperties
  label?: string
}

/** White letters on the brand gradient, whose angle depends on the person or community. */
export function Initials({ text, name, seed, fontSize, className, style, label }: InitialsProps) {
  const tint = seed ? { '--qv-tint': hueRotationFor(seed) } : undefined
  return (
    <span
      className={joinClassNames('qv-initials', className, tint && 'is-tinted')}
      style={{ ...style, fontSize, ...tint } as CSSProperties}
      {...(label && { role: 'img', 'aria-label': label })}
    >
      {text ?? (name ? initialsOf(name) : '?')}
    </span>
  )
}
