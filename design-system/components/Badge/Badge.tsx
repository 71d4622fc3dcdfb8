/*
 * Renders a small inline label whose look comes from a class per tone. The neutral tone is the
 * base style and adds no class. The role tone alone passes a colour to the stylesheet, through the
 * custom property `--qv-role`, with slate as the fallback.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import type { CSSProperties, ReactNode } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import './Badge.css'

export type BadgeTone = 'neutral' | 'accent' | 'live' | 'bot' | 'success' | 'warning' | 'danger' | 'outline' | 'role'

export interface BadgeProps {
  tone?: BadgeTone
  icon?: IconName
  /** With the tone `role`: the role's colour, a palette name or a hexadecimal value. */
  role?: string | null
  title?: string
  className?: string
  children?: ReactNode
}

export function Badge({ tone = 'neutral', icon, role, title, className, children }: BadgeProps) {
  // A role badge draws an empty marker element in the icon's place, so `icon` is ignored with this
  // tone.
  const isRole = tone === 'role'
  return (
    <span
      className={joinClassNames('qv-badge', tone !== 'neutral' && `qv-badge--${tone}`, className)}
      title={title}
      style={isRole ? ({ '--qv-role': roleColorVar(role, 'var(--role-slate)') } as CSSProperties) : undefined}
    >
      {isRole ? <i aria-hidden="true" /> : icon && <Icon name={icon} size={12} stroke={2} />}
      {children}
    </span>
  )
}
