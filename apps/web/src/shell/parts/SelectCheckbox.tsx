import { Icon, joinClassNames, Tooltip } from '@kelva/ui/index'
import '@kelva/ui/components/Checkbox/Checkbox.css'
import './selectCheckbox.css'

export interface SelectCheckboxProps {
  id?: string
  checked: boolean
  /** Some of the items that it represents are selected. */
  mixed?: boolean
  disabled?: boolean
  label: string
  /** Why it is disabled. */
  reason?: string
  onChange: (checked: boolean) => void
}

/** Selects rows of a table. A disabled one stays reachable, so that it can tell its reason. */
export function SelectCheckbox({
  id,
  checked,
  mixed = false,
  disabled = false,
  label,
  reason,
  onChange,
}: SelectCheckboxProps) {
  const box = (
    <button
      id={id}
      type="button"
      role="checkbox"
      aria-checked={mixed ? 'mixed' : checked}
      aria-label={label}
      aria-disabled={disabled || undefined}
      className={joinClassNames('qv-check', 'cs-check', (checked || mixed) && 'is-on', disabled && 'is-disabled')}
      onClick={() => !disabled && onChange(!checked)}
    >
      {mixed ? <span className="cs-check-mixed" /> : checked && <Icon name="check" size={12} stroke={2.6} />}
    </button>
  )
  return disabled && reason ? <Tooltip content={reason}>{box}</Tooltip> : box
}
