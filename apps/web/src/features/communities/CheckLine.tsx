import { Checkbox } from '@kelva/ui'
import type { ReactNode } from 'react'
import './checkLine.css'

interface CheckLineProps {
  checked: boolean
  onChange: (checked: boolean) => void
  /** The accessible name of the box. */
  label: string
  disabled?: boolean
  children: ReactNode
}

/** A checkbox whose text can be clicked as well. */
export function CheckLine({ checked, onChange, label, disabled = false, children }: CheckLineProps) {
  return (
    <div className={`check-line ${disabled ? 'is-disabled' : ''}`}>
      <Checkbox checked={checked} disabled={disabled} label={label} onCheckedChange={onChange} />
      <span className="check-line-text" onClick={() => !disabled && onChange(!checked)}>
        {children}
      </span>
    </div>
  )
}
