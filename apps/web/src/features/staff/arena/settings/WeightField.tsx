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

/** A number that may have decimals. The typed text stays until the focus leaves; the value is rounded to the step. */
export function WeightField({ label, field, value, disabled, onChange }: WeightFieldProps) {
  const [typed, setTyped] = useState<{ text: string; value: number } | null>(null)
  // If somebody else has stored a new number, it replaces the typed one.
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
