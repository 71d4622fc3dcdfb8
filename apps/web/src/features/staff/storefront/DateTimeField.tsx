import type { IsoTime } from '@kelva/contract/records'
import { Input, type InputProps } from '@kelva/ui'
import { useState } from 'react'
import { holdSaving } from '../kit'
import { isoToLocalInput, localInputToIso } from './values'

interface DateTimeFieldProps extends Pick<InputProps, 'label' | 'help' | 'error'> {
  value: IsoTime | null
  /** Called with null when the field is emptied. */
  onValueChange: (value: IsoTime | null) => void
}

/** A date with a time. */
export function DateTimeField({ value, onValueChange, ...field }: DateTimeFieldProps) {
  // Typing 15 February over 31 January first gives an impossible day. The field keeps it, but reports no change.
  const [isUnfinished, setUnfinished] = useState(false)
  const read = (input: HTMLInputElement) => {
    setUnfinished(input.validity.badInput)
    if (!input.validity.badInput) onValueChange(localInputToIso(input.value))
  }
  return (
    <Input
      {...field}
      type="datetime-local"
      value={isUnfinished ? '' : isoToLocalInput(value)}
      onChange={({ target }) => read(target)}
      // When the date is cleared part by part, its value is gone after the first part; the last one causes no event.
      onKeyUp={({ currentTarget }) => isUnfinished && read(currentTarget)}
      onBlur={({ currentTarget }) => {
        if (!isUnfinished) return
        // An incomplete date is replaced by the last valid one, which the user must see before it is saved.
        holdSaving(currentTarget)
        currentTarget.value = isoToLocalInput(value)
        setUnfinished(false)
      }}
    />
  )
}
