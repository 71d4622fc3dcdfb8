import { joinClassNames } from '../../joinClassNames'
import './RadioGroup.css'

export interface RadioMarkProps {
  checked?: boolean
  /** Another name for `checked`, which wins. */
  on?: boolean
  /** Makes the glyph a radio of its own for assistive technology. */
  label?: string
}

/** The radio glyph alone, for rows and menus that show a choice. */
export function RadioMark({ checked, on = false, label }: RadioMarkProps) {
  const isOn = checked ?? on
  return (
    <span
      className={joinClassNames('qv-radio', isOn && 'is-on')}
      {...(label ? { role: 'radio', 'aria-checked': isOn, 'aria-label': label } : { 'aria-hidden': true })}
    />
  )
}
