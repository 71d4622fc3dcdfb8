import { Icon, joinClassNames } from '@kelva/ui'
import type { ReactNode } from 'react'
import './social.css'

interface CheckRowProps {
  checked: boolean
  disabled?: boolean
  /** Ignores clicks while it is true, and keeps the focus. */
  isBusy?: boolean
  onToggle: () => void
  children: ReactNode
}

/** One selectable item of a list, as a row. */
export const CheckRow = ({ checked, disabled, isBusy, onToggle, children }: CheckRowProps) => (
  <button
    type="button"
    role="checkbox"
    aria-checked={checked}
    disabled={disabled}
    aria-disabled={isBusy || undefined}
    className={joinClassNames('group-picker-row', checked && 'is-on')}
    onClick={isBusy ? undefined : onToggle}
  >
    {children}
    {checked && <Icon name="check" size={18} />}
  </button>
)
