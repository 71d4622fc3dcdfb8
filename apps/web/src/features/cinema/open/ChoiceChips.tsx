/*
 * Draws one choice as a radio group of chips and reports the chosen value through a callback. It
 * holds no state, so the caller's value decides which chip is marked. A refused choice stands
 * outside the radio group, as a button marked disabled for assistive technology, with a tooltip
 * that gives the reason.
 */
import { Icon, type IconName, joinClassNames, Tooltip } from '@kelva/ui'
import { radioItemProps } from '../../../shell/parts/radioItems'

interface ChoiceChipsProps<Value> {
  label: string
  /**
   * The values serve as React keys too, so they must be distinct; a null value gets the key
   * "null".
   */
  options: readonly { value: Value; label: string; icon?: IconName }[]
  value: Value
  onChange: (value: Value) => void
  /** A choice that is not possible here, and why. */
  refused?: { label: string; icon: IconName; reason: string }
}

/** One choice of a few, shown as a row of chips. */
export function ChoiceChips<Value extends string | null>({
  label,
  options,
  value,
  onChange,
  refused,
}: ChoiceChipsProps<Value>) {
  const values = options.map((option) => option.value)
  return (
    <div className="cin-open-chips">
      <div className="cin-open-chips" role="radiogroup" aria-label={label}>
        {options.map((option) => (
          <button
            key={option.value}
            className={joinClassNames('qv-chip', option.value === value && 'is-selected')}
            {...radioItemProps(values, option.value, value, onChange)}
          >
            {option.icon && <Icon name={option.icon} size={14} />}
            {option.label}
          </button>
        ))}
      </div>
      {refused && (
        <Tooltip content={refused.reason}>
          <button type="button" className="qv-chip" aria-disabled>
            <Icon name={refused.icon} size={14} />
            {refused.label}
          </button>
        </Tooltip>
      )}
    </div>
  )
}
