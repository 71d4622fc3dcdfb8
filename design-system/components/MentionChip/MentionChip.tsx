/*
 * Draws a mention as an inline chip, with a sign before the text that depends on its kind. With
 * `onClick` it can be pressed, and the handler receives the chip's element.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import { type CSSProperties, type ReactNode, useRef } from 'react'
import { clickableProps } from '../../clickableProps'
import { joinClassNames } from '../../joinClassNames'
import './MentionChip.css'

export interface MentionChipProps {
  kind?: 'user' | 'role' | 'channel' | 'everyone'
  /** The colour of a role. */
  color?: string | null
  /** Makes the chip a button; it receives the chip, so that a popover can open beside it. */
  onClick?: (chip: HTMLElement) => void
  className?: string
  children?: ReactNode
}

/**
 * For `everyone` nothing is added, so the children supply the whole text.
 */
const PREFIXES = { user: '@', role: '@', channel: '#', everyone: '' }

export function MentionChip({ kind = 'user', color, onClick, className, children }: MentionChipProps) {
  const chip = useRef<HTMLSpanElement>(null)
  // A colour that comes with another kind is ignored.
  const roleColor = kind === 'role' ? roleColorVar(color) : undefined
  return (
    <span
      {...clickableProps(onClick && (() => onClick(chip.current!)))}
      ref={chip}
      className={joinClassNames('qv-mention', kind !== 'user' && `qv-mention--${kind}`, className)}
      style={roleColor ? ({ '--qv-role': roleColor } as CSSProperties) : undefined}
    >
      {PREFIXES[kind]}
      {children}
    </span>
  )
}
