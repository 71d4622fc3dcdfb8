import type { ComponentPropsWithRef, ReactNode } from 'react'
import { describeControl, Field, useFieldId } from '../Field/Field'
import { Icon } from '../Icon/Icon'

export interface SelectFieldProps extends ComponentPropsWithRef<'select'> {
  label: ReactNode
  help?: ReactNode
  /** Replaces the help line and marks the field invalid. */
  error?: ReactNode
}

/** A labelled native drop-down; its options are the children. */
export function SelectField({ label, help, error, id: givenId, className, children, ...rest }: SelectFieldProps) {
  const id = useFieldId(givenId)
  return (
    <Field id={id} label={label} help={help} error={error} className={className}>
      <div className="qv-input c-select">
        <select {...describeControl(id, help, error)} {...rest}>
          {children}
        </select>
        <Icon name="chevron-down" size={16} />
      </div>
    </Field>
  )
}
