import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import './ConnectionQuality.css'

const BARS = [4, 7, 10, 12]
const LIT_BARS = { good: 4, fair: 2, poor: 1 } as const

export interface ConnectionQualityProps {
  level?: keyof typeof LIT_BARS
  /** The accessible name, in place of the level's own. */
  label?: string
  className?: string
}

/** How well a connection carries a voice, as signal bars. */
export function ConnectionQuality({ level = 'good', label, className }: ConnectionQualityProps) {
  const text = useUiText()
  return (
    <span
      role="img"
      aria-label={label ?? text(`voice.quality.${level}`)}
      className={joinClassNames('qv-signal', `is-${level}`, className)}
    >
      {BARS.map((height, index) => (
        <i key={height} className={index < LIT_BARS[level] ? 'is-lit' : undefined} style={{ height }} />
      ))}
    </span>
  )
}
