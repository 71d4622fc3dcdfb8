import { type ReactNode, useId } from 'react'
import { joinClassNames } from '../../joinClassNames'
import './Field.css'

/** The id of a field's control: the caller's, or one of its own. */
export function useFieldId(id: string | undefined): string {
  const own = useId()
  return id ?? own
}

export interface FieldProps {
  id: string
  label?: ReactNode
  /** Shown below the control, unless there is an error. */
  help?: ReactNode
  error?: ReactNode
  /** Shown at the end of the help line. */
  counter?: ReactNode
  className?: string
  children: ReactNode
}

/** What every labelled control shares: its label above, its help or error below. */
export function Field({ id, label, help, error, counter, className, children }: FieldProps) {
  const message = error || help
  return (
    <div className={joinClassNames('qv-field', Boolean(error) && 'is-error', className)}>
      {label && (
        <label className="qv-field-label" htmlFor={id}>
          {label}
        </label>
      )}
      {children}
      {counter ? (
        <div className="qv-field-help qv-field-help--row">
          {message && (
            <span id={`${id}-help`} role={error ? 'alert' : undefined}>
              {message}
            </span>
          )}
          <span className="qv-field-counter">{counter}</span>
        </div>
      ) : (
        message && (
          <div id={`${id}-help`} className="qv-field-help" role={error ? 'alert' : undefined}>
            {message}
          </div>
        )
      )}
    </div>
  )
}

/** What a control says about its field to assistive technology. */
export const describeControl = (id: string, help: ReactNode, error?: ReactNode) => ({
  id,
  'aria-describedby': error || help ? `${id}-help` : undefined,
  'aria-invalid': error ? true : undefined,
})
