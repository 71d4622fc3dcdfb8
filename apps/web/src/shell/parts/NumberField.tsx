import { Input, type InputProps } from '@kelva/ui/index'
import { useState } from 'react'

export interface NumberFieldProps extends Omit<InputProps, 'value' | 'onChange' | 'type'> {
  /** NaN while the field is empty or holds no number. */
  value: number
  onValueChange: (value: number) => void
  /** How much of the value one typed unit is: 60 for minutes of a value in seconds, which then stays whole. */
  unit?: number
}

/** A field for a number. What is being typed stays as it is, also where it is not yet the number that is meant. */
export function NumberField({ value, onValueChange, unit = 1, ...field }: NumberFieldProps) {
  const [typed, setTyped] = useState({ text: '', value: Number.NaN })
  const shown = Number.isFinite(value) ? String(Math.round((100 * value) / unit) / 100) : ''
  return (
    <Input
      {...field}
      type="number"
      inputMode={unit === 1 ? 'numeric' : 'decimal'}
      step={unit === 1 ? 1 : 'any'}
      value={Object.is(typed.value, value) ? typed.text : shown}
      // Scrolling the page would otherwise change the number in the focused field.
      onWheel={({ currentTarget }) => currentTarget.blur()}
      onChange={({ target: { value: text } }) => {
        const number = text === '' ? Number.NaN : Number(text)
        const next = unit === 1 ? number : Math.round(number * unit)
        setTyped({ text, value: next })
        onValueChange(next)
      }}
    />
  )
}
