import { Input, type InputProps } from '@kelva/ui'
import { useRef, useState } from 'react'
import { holdSaving } from './holdSaving'
import { typedNumber } from './typedNumber'

interface NumberFieldProps<Value> extends Omit<InputProps, 'value' | 'onChange' | 'type' | 'min' | 'max' | 'ref'> {
  value: Value
  min: number
  max: number
  /** Called only with whole numbers within the bounds. */
  onValueChange: (value: Value) => void
}
export interface StaffNumberFieldProps extends Omit<NumberFieldProps<number>, 'value'> {
  /** Null while it is empty. */
  value: number | null
}

const HAS_SEPARATOR = /[.,]/
const ENDS_IN_SEPARATOR = /[.,]$/

/**
 * A whole number within bounds. A number below the minimum stays as typed until the field loses the focus, or nobody
 * could type 50 where 10 is the minimum; all others are shown at once as they will be saved.
 */
export function StaffNumberField({ onValueChange, ...field }: StaffNumberFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  return (
    <OptionalNumberField
      {...field}
      inputRef={input}
      onValueChange={(value) => {
        onValueChange(value ?? field.min)
        // An empty field gets the minimum. It is selected, so that further typing replaces it.
        if (value === null) queueMicrotask(() => input.current?.select())
      }}
    />
  )
}

interface OptionalNumberFieldProps extends NumberFieldProps<number | null> {
  inputRef?: InputProps['ref']
}

/** The same for an optional number: an empty field is null. */
export function OptionalNumberField(props: OptionalNumberFieldProps) {
  const { value, min, max, onValueChange, onBlur, onKeyDown, inputRef, ...field } = props
  const [unfinished, setUnfinished] = useState<string | null>(null)
  /** The field shows something else than would be saved. */
  const isOther = unfinished !== null && typedNumber(unfinished) !== value

  function change(typed: string) {
    const text = typed.replace(/[^\d.,-]/g, '')
    const number = Math.round(typedNumber(text)) || 0
    // If the bounds allow thousands, 1.2 may be the beginning of 1.250, which is no decimal number.
    const mayGoOn = max < 1000 ? ENDS_IN_SEPARATOR : HAS_SEPARATOR
    setUnfinished(text !== '' && (number < min || mayGoOn.test(text)) ? text : null)
    onValueChange(text === '' ? null : Math.min(max, Math.max(min, number)))
  }

  return (
    <Input
      {...field}
      ref={inputRef}
      inputMode="numeric"
      value={unfinished ?? value ?? ''}
      onChange={({ target }) => change(target.value)}
      onKeyDown={(event) => {
        // Enter would save the form with a number that is not visible yet.
        if (event.key === 'Enter' && isOther) {
          event.preventDefault()
          setUnfinished(null)
        }
        onKeyDown?.(event)
      }}
      onBlur={(event) => {
        if (isOther) holdSaving(event.currentTarget)
        setUnfinished(null)
        onBlur?.(event)
      }}
    />
  )
}
