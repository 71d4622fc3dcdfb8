/*
 * Shows who shares a stream, the facts about it, and controls for quality, frame rate, volume and
 * window. The bar stores none of the chosen values: each control reports through its callback, and
 * the caller passes the new value back in. Title, viewers and times go on to `StreamFacts`, which
 * holds the only state here, the current time, and formats the difference to the start with
 * `formatStreamElapsed`.
 */
import { type CSSProperties, useEffect, useState } from 'react'
import { useFormatCount, usePercentFormat } from '../../counts'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import { Segmented } from '../Segmented/Segmented'
import { Slider } from '../Slider/Slider'
import './StageBar.css'

const TICK_MS = 1000
const QUALITIES = ['720p', '1080p']
const FRAME_RATES = ['30', '60']

export interface StageBarProps {
  person: PersonView
  /** What is shown, such as a game. */
  title?: string | null
  /**
   * Zero is still shown as a count; null or undefined leaves the count out.
   */
  viewers?: number | null
  /** The running time, ready to read. */
  elapsed?: string | null
  /** Without `elapsed`: since when the stream runs, in ms since 1970. */
  startedAt?: number | null
  quality: string
  qualityOptions?: readonly string[]
  onQualityChange?: (quality: string) => void
  fps: string
  fpsOptions?: readonly string[]
  onFpsChange?: (fps: string) => void
  /** From 0 to 100. */
  volume: number
  onVolumeChange?: (volume: number) => void
  onPopOut?: () => void
  onFullscreen?: () => void
  className?: string
  style?: CSSProperties
}

/** The facts of a stream that somebody else shares, and how this viewer sees and hears it. */
export function StageBar({
  person,
  quality,
  qualityOptions = QUALITIES,
  onQualityChange,
  fps,
  fpsOptions = FRAME_RATES,
  onFpsChange,
  volume,
  onVolumeChange,
  onPopOut,
  onFullscreen,
  className,
  style,
  ...facts
}: StageBarProps) {
  const text = useUiText()
  const formatPercent = usePercentFormat()
  return (
    <div className={joinClassNames('qv-stagebar', className)} style={style}>
      <Avatar person={person} size={32} status="streaming" decorative />
      <div className="qv-stagebar-text">
        <div className="qv-t-label qv-truncate">{text('voice.stage.sharing', { name: person.name })}</div>
        <StreamFacts {...facts} />
      </div>
      <div className="qv-stagebar-controls">
        <span className="qv-stagebar-caption qv-t-caption qv-c-3" aria-hidden="true">
          {text('voice.stage.quality')}
        </span>
        <Segmented
          options={qualityOptions}
          value={quality}
          onValueChange={onQualityChange}
          label={text('voice.stage.quality')}
        />
        <Segmented options={fpsOptions} value={fps} onValueChange={onFpsChange} label={text('voice.stage.fps')} />
        <div className="qv-stagebar-volume">
          <Icon name={volume > 0 ? 'speaker' : 'speaker-off'} size={18} />
          <Slider
            width={96}
            value={volume}
            onValueChange={onVolumeChange}
            label={text('voice.stage.volume')}
            format={formatPercent}
          />
        </div>
      </div>
      <div className="qv-stagebar-windows">
        <IconButton icon="popout" label={text('voice.stage.popout')} onClick={onPopOut} />
        <IconButton icon="fullscreen" label={text('voice.stage.fullscreen')} onClick={onFullscreen} />
      </div>
    </div>
  )
}

/** Updates itself, so that the controls are not rendered again every second. */
function StreamFacts({ title, viewers, elapsed, startedAt }: Partial<StageBarProps>) {
  const text = useUiText()
  const formatCount = useFormatCount()
  // A given `elapsed` wins and no timer is started; an empty string counts as not given.
  const ticks = !elapsed && typeof startedAt === 'number'
  // The function itself is passed, so React calls it for the first render only.
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!ticks) return
    // The stored time dates from the first render or the last tick, which may be long ago if
    // `startedAt` arrives later. Without this line the bar would show an old time until the first
    // tick.
    setNow(Date.now())
    const timer = setInterval(() => setNow(Date.now()), TICK_MS)
    // Stops the timer when the bar goes away or `elapsed` takes over. A changed `startedAt` needs
    // no new timer, because the difference is worked out while rendering.
    return () => clearInterval(timer)
  }, [ticks])

  // Entries that are null, false or empty are filtered out before joining, so no separator is left
  // over: with 3 viewers and no title or time, the count stands alone.
  const facts = [
    title,
    typeof viewers === 'number' && text('voice.viewers', { count: formatCount(viewers) }),
    elapsed || (ticks && formatStreamElapsed(now - startedAt)),
  ]
  return <div className="qv-stagebar-facts qv-t-caption qv-c-3 qv-truncate">{facts.filter(Boolean).join(' · ')}</div>
}

/** A running time as HH:MM:SS; hours can exceed 99. */
export function formatStreamElapsed(ms: number): string {
  // `startedAt` can lie ahead of this device's clock. For -5 ms, rounding down gives -1, which is
  // raised to 0.
  const seconds = Math.max(0, Math.floor(ms / 1000))
  // Only minutes and seconds wrap at 60. For 3,725 s the parts are 1, 62 % 60 = 2 and 5, which the
  // padding turns into 01:02:05.
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
  return parts.map((part) => String(part).padStart(2, '0')).join(':')
}
