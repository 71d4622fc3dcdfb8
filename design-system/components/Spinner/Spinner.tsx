import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import './Spinner.css'

export interface SpinnerProps {
  size?: number
  label?: string
  className?: string
}

export function Spinner({ size = 14, label, className }: SpinnerProps) {
  const text = useUiText()
  return (
    <span
      role="status"
      aria-label={label ?? text('common.loading')}
      className={joinClassNames('qv-spin qv-spin--standalone', className)}
      style={{ width: size, height: size }}
    />
  )
}
