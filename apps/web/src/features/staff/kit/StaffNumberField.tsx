import { Input, type InputProps } from '@kelva/ui'
import { useState } from 'react'

export interface StaffNumberFieldProps extends Omit<InputProps, 'value' | 'onChange' | 'type' | 'min' | 'max'> {
  value: number
  min: number
  max: number
  /** Hears whole numbers within the bounds only. */
  onValueChange: (value: number) => void
}

/**
 * A whole number within bounds. What is below the least stays as it is typed until the field is left, or nobody could
 * write 50 where 10 is the least; everything else shows at once as it will be saved.
 */
export function StaffNumberField({ value, min, max, onValueChange, onBlur, ...field }: StaffNumberFieldProps) {
  const [unfinished, setUnfinished] = useState<string | null>(null)

  function change(input: HTMLInputElement) {
    const text = input.value.trim().replace(',', '.')
    const number = Math.round(Number(text) || 0)
    const isUnfinished = text !== '' && (number < min || text.endsWith('.'))
    setUnfinished(isUnfinished ? input.value : null)
    onValueChange(Math.min(max, Math.max(min, number)))
    // The least number takes the place of nothing; whoever goes on typing means another one.
    if (text === '') requestAnimationFrame(() => input.select())
  }

  return (
    <Input
      {...field}
      inputMode="numeric"
      value={unfinished ?? String(value)}
      onChange={(event) => change(event.target)}
      onBlur={(event) => {
        setUnfinished(null)
        onBlur?.(event)
      }}
    />
  )
}
