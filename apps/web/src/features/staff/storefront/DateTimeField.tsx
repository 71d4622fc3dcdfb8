import type { IsoTime } from '@kelva/contract/records'
import { Input, type InputProps } from '@kelva/ui'
import { useState } from 'react'
import { holdSaving } from '../kit'
import { isoToLocalInput, localInputToIso } from './values'

interface DateTimeFieldProps extends Pick<InputProps, 'label' | 'help' | 'error'> {
  value: IsoTime | null
  /** Hears null once the field is emptied. */
  onValueChange: (value: IsoTime | null) => void
}

/** A date with its time. */
export function DateTimeField({ value, onValueChange, ...field }: DateTimeFieldProps) {
  // On the way from 31 January to 15 February stands a day that there is not. The field keeps it, and nothing changes.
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
      // Part by part, the field is without a value from the first part on, and says nothing when the last one goes.
      onKeyUp={({ currentTarget }) => isUnfinished && read(currentTarget)}
      onBlur={({ currentTarget }) => {
        if (!isUnfinished) return
        // The half of a date goes, and nobody saves the one before it unseen.
        holdSaving(currentTarget)
        currentTarget.value = isoToLocalInput(value)
        setUnfinished(false)
      }}
    />
  )
}
