/*
 * Draws one notice from its props and keeps no state of its own. The tone picks the modifier
 * class, the ARIA role and, unless `icon` is given, the icon; closing is left to `onClose`, which
 * the close button calls.
 */
import type { ReactNode } from 'react'
import { useFirstText } from '../../firstLocale'
import type { IconName } from '../../icons'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import './Toast.css'

export type ToastTone = 'success' | 'error' | 'warning' | 'info' | 'neutral'

/**
 * `satisfies` makes a tone without an icon a type error, so a new tone needs an entry here before
 * it compiles.
 */
export const TOAST_TONE_ICONS = {
  success: 'check',
  error: 'warning',
  warning: 'warning',
  info: 'info',
  neutral: 'bell',
} as const satisfies Record<ToastTone, IconName>

export interface ToastProps {
  tone?: ToastTone
  icon?: IconName
  title?: ReactNode
  sub?: ReactNode
  action?: ReactNode
  onClose?: () => void
}

/** A short notice as it is drawn; `useToast` raises one. */
export function Toast({ tone = 'neutral', icon = TOAST_TONE_ICONS[tone], title, sub, action, onClose }: ToastProps) {
  const text = useFirstText()
  // Only an error interrupts a screen reader as `alert`; the other tones wait as `status`.
  return (
    <div role={tone === 'error' ? 'alert' : 'status'} className={`qv-toast qv-toast--${tone}`}>
      <span className="qv-toast-icon">
        <Icon name={icon} size={16} stroke={2} />
      </span>
      <div className="qv-toast-text">
        <div className="qv-toast-title">{title}</div>
        {sub != null && <div className="qv-toast-sub">{sub}</div>}
      </div>
      {action}
      <IconButton icon="close" size="sm" label={text('common.close')} onClick={onClose} />
    </div>
  )
}
