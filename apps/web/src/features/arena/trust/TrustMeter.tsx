import { useArenaText } from '../arenaText'

const GOOD_FROM = 90
const FAIR_FROM = 70

interface TrustMeterProps {
  label: string
  /** From 0 to 1. */
  share: number
}

/** A share that is better the higher it is; the kit's meters warn when they fill up. */
export function TrustMeter({ label, share }: TrustMeterProps) {
  const { t } = useArenaText()
  const percent = Math.round(share * 100)
  const text = t('trust.percent', { value: percent })
  const look = percent >= GOOD_FROM ? 'good' : percent >= FAIR_FROM ? 'fair' : 'low'
  return (
    <div className={`arena-meter is-${look}`}>
      <div className="arena-meter-head" aria-hidden="true">
        <span>{label}</span>
        <b>{text}</b>
      </div>
      <div
        className="arena-meter-track"
        role="meter"
        aria-label={label}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
        aria-valuetext={text}
      >
        <i style={{ width: `${percent}%` }} />
      </div>
    </div>
  )
}
