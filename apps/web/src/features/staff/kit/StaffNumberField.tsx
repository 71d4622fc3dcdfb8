import { Input, type InputProps } from '@kelva/ui'
import { useRef, useState } from 'react'
import { holdSaving } from './holdSaving'
import { typedNumber } from './typedNumber'

interface NumberFieldProps<Value> extends Omit<InputProps, 'value' | 'onChange' | 'type' | 'min' | 'max' | 'ref'> {
  value: Value
  min: number
  max: number
  /** Hears whole numbers within the bounds only. */
  onValueChange: (value: Value) => void
}
export interface StaffNumberFieldProps extends Omit<NumberFieldProps<number>, 'value'> {
  /** Null until there is one. */
  value: number | null
}

const HAS_SEPARATOR = /[.,]/
const ENDS_IN_SEPARATOR = /[.,]$/

/**
 * A whole number within bounds. What is below the least stays as it is typed until the field is left, or nobody could
 * write 50 where 10 is the least; everything else shows at once as it will be saved.
 */
export function StaffNumberField({ onValueChange, ...field }: StaffNumberFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  return (
    <OptionalNumberField
      {...field}
      inputRef={input}
      onValueChange={(value) => {
        onValueChange(value ?? field.min)
        // The least number takes the place of nothing. Whoever goes on typing means another one.
        if (value === null) queueMicrotask(() => input.current?.select())
      }}
    />
  )
}

interface OptionalNumberFieldProps extends NumberFieldProps<number | null> {
  inputRef?: InputProps['ref']
}

/** The same where the number may be left out: an empty field is null. */
export function OptionalNumberField(props: OptionalNumberFieldProps) {
  const { value, min, max, onValueChange, onBlur, onKeyDown, inputRef, ...field } = props
  const [unfinished, setUnfinished] = useState<string | null>(null)
  /** What would be saved is not what the field shows. */
  const isOther = unfinished !== null && typedNumber(unfinished) !== value

  function change(typed: string) {
    const text = typed.replace(/[^\d.,-]/g, '')
    const number = Math.round(typedNumber(text)) || 0
    // Where the bounds leave room for thousands, 1.2 may become 1.250, which is no fraction.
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
        // Enter saves a form, too.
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
