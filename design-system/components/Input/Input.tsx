import type { ComponentPropsWithRef, ReactNode } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { describeControl, Field, useFieldId } from '../Field/Field'
import { Icon } from '../Icon/Icon'

export interface InputProps extends Omit<ComponentPropsWithRef<'input'>, 'size'> {
  label?: ReactNode
  help?: ReactNode
  /** Replaces the help line and marks the field invalid. */
  error?: ReactNode
  icon?: IconName
  /** Any element at the end of the frame. */
  trailing?: ReactNode
  size?: 'sm' | 'md'
  /** Shows the focused state. */
  focus?: boolean
  fieldClassName?: string
}

/** A labelled text field. The caller holds its value; every native attribute reaches the inner field. */
export function Input({
  label,
  help,
  error,
  icon,
  trailing,
  size = 'md',
  focus = false,
  className,
  fieldClassName,
  id: givenId,
  ...rest
}: InputProps) {
  const id = useFieldId(givenId)
  const small = size === 'sm'
  return (
    <Field id={id} label={label} help={help} error={error} className={fieldClassName}>
      <div className={joinClassNames('qv-input', small && 'qv-input--sm', focus && 'is-focus', className)}>
        {icon && <Icon name={icon} size={small ? 16 : 18} />}
        <input type="text" data-autofocus={rest.autoFocus} {...describeControl(id, help, error)} {...rest} />
        {trailing}
      </div>
    </Field>
  )
}
