import type { ReactNode } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import './Banner.css'

export interface BannerProps {
  tone?: 'accent' | 'warning' | 'danger'
  icon?: IconName
  children?: ReactNode
  action?: ReactNode
  /** How urgently it is announced when it appears; `off` for a notice that must not be. */
  live?: 'polite' | 'assertive' | 'off'
  className?: string
}

/** An inline notice across the width of its container. */
export function Banner({ tone, icon, children, action, live = 'polite', className }: BannerProps) {
  return (
    <div
      role="status"
      aria-live={live}
      className={joinClassNames('qv-banner', tone && `qv-banner--${tone}`, className)}
    >
      {icon && <Icon name={icon} size={18} />}
      <div className="qv-banner-text">{children}</div>
      {action && <div className="qv-banner-action">{action}</div>}
    </div>
  )
}
