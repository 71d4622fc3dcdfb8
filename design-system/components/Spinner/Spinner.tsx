/*
 * Renders a square status element named by `label`, or by the general loading text if `label` is
 * null or undefined; an empty string is kept.
 */
import { useFirstText } from '../../firstLocale'
import { joinClassNames } from '../../joinClassNames'
import './Spinner.css'

export interface SpinnerProps {
  size?: number
  label?: string
  className?: string
}

export function Spinner({ size = 14, label, className }: SpinnerProps) {
  const text = useFirstText()
  return (
    <span
      role="status"
      aria-label={label ?? text('common.loading')}
      className={joinClassNames('qv-spin qv-spin--standalone', className)}
      style={{ width: size, height: size }}
    />
  )
}
