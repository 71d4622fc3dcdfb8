/*
 * Draws the verified icon as a single named image, with the name on the wrapper for both screen
 * readers and the hover title.
 */
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'
import './Verified.css'

export interface VerifiedProps {
  size?: number
  label?: string
  className?: string
}

export function Verified({ size = 16, label, className }: VerifiedProps) {
  const text = useUiText()
  // An empty `label` is kept as given; only a missing one takes the usual text.
  const name = label ?? text('common.verified')
  return (
    <span role="img" title={name} aria-label={name} className={joinClassNames('qv-verified', className)}>
      <Icon name="verified" size={size} stroke={1.9} />
    </span>
  )
}
