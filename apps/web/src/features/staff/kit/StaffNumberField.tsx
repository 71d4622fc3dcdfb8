import { Input, type InputProps } from '@kelva/ui'
import { useState } from 'react'

export interface StaffNumberFieldProps extends Omit<InputProps, 'value' | 'onChange' | 'type' | 'min' | 'max'> {
  value: number
  min: number
  max: number
  /** Hears whole numbers within the bounds only. */
  onValueChange: (value: number) => void
}

const HAS_SEPARATOR = /[.,]/
const ENDS_IN_SEPARATOR = /[.,]$/
const THOUSANDS = /^\d{1,3}([.,]\d{3})+$/

const read = (text: string) =>
  Math.round(Number(THOUSANDS.test(text) ? text.replace(/[.,]/g, '') : text.replace(',', '.')))

/**
 * A whole number within bounds. What is below the least stays as it is typed until the field is left, or nobody could
 * write 50 where 10 is the least; everything else shows at once as it will be saved.
 */
export function StaffNumberField({ value, min, max, onValueChange, onBlur, ...field }: StaffNumberFieldProps) {
  const [unfinished, setUnfinished] = useState<string | null>(null)

  function change(input: HTMLInputElement) {
    const text = input.value.replace(/[^\d.,-]/g, '')
    const number = read(text) || 0
    // Where the bounds leave room for thousands, 1.2 may become 1.250, which is no fraction.
    const mayGoOn = max < 1000 ? ENDS_IN_SEPARATOR : HAS_SEPARATOR
    setUnfinished(text !== '' && (number < min || mayGoOn.test(text)) ? text : null)
    onValueChange(Math.min(max, Math.max(min, number)))
    // The least number takes the place of nothing. Whoever goes on typing means another one.
    if (text === '') queueMicrotask(() => input.select())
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
