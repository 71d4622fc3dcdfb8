import { Input } from '@kelva/ui'
import { useState } from 'react'
import { holdSaving, typedNumber } from '../../kit'
import { clampToStep, isNumberText, type Weight } from './weights'

interface WeightFieldProps {
  label: string
  field: Weight
  value: number
  disabled: boolean
  onChange: (value: number) => void
}

/** A number that may have a fraction. What is typed stays as it is until the field is left; what counts is on its steps. */
export function WeightField({ label, field, value, disabled, onChange }: WeightFieldProps) {
  const [typed, setTyped] = useState<{ text: string; value: number } | null>(null)
  // A number that somebody else has stored takes the typed one's place.
  const shown = typed?.value === value ? typed.text : String(value)
  return (
    <Input
      label={label}
      help={`${field.min} – ${field.max}`}
      inputMode="decimal"
      disabled={disabled}
      value={shown}
      onChange={({ target: { value: text } }) => {
        const next = isNumberText(text) ? clampToStep(text, field) : value
        setTyped({ text, value: next })
        if (next !== value) onChange(next)
      }}
      onBlur={({ currentTarget }) => {
        if (typed && typedNumber(typed.text) !== value) holdSaving(currentTarget)
        setTyped(null)
      }}
    />
  )
}
