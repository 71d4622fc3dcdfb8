/*
 * Wraps a native text area in a `Field` that receives its label, help, error and counter.
 * Remaining attributes go to the text area, but `className` goes to the box around it.
 */
import type { ComponentPropsWithRef, ReactNode } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { describeControl, Field, useFieldId } from '../Field/Field'

export interface TextAreaProps extends ComponentPropsWithRef<'textarea'> {
  label?: ReactNode
  help?: ReactNode
  error?: ReactNode
  /** Shows how much of `maxLength` is used. */
  counter?: boolean
}

export function TextArea({
  label,
  help,
  error,
  counter = false,
  className,
  id: givenId,
  value,
  maxLength,
  ...rest
}: TextAreaProps) {
  // The same id goes to the field and to `describeControl`, so both refer to one control.
  const id = useFieldId(givenId)
  // Counted in the unit in which the browser enforces the maximum.
  const length = typeof value === 'string' ? value.length : 0
  // The counter needs both `counter` and `maxLength`: a `value` of 12 units with a maximum of 200
  // shows 12 / 200.
  return (
    <Field
      id={id}
      label={label}
      help={help}
      error={error}
      counter={counter && maxLength !== undefined && `${length} / ${maxLength}`}
    >
      <div className={joinClassNames('qv-input', 'qv-input--area', className)}>
        <textarea
          data-autofocus={rest.autoFocus}
          {...describeControl(id, help, error)}
          value={value}
          maxLength={maxLength}
          {...rest}
        />
      </div>
    </Field>
  )
}
