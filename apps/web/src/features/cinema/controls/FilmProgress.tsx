import { joinClassNames } from '@kelva/ui'
import { type KeyboardEvent, type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { createPaced } from '../paced'
import { type SalonPlayer, useFilmPosition } from '../players/useSalonPlayer'
import './controls.css'

const SEEK_STEP_MS = 10_000
/** The server takes two commands a second. */
const SEEK_PACE_MS = 600
/** The film follows the server's answer. Until then the bar shows the chosen place, for this long at most. */
const WISH_MS = 2500
/** The film has arrived when it is this close to the place. */
const ARRIVED_MS = 1500

interface Wish {
  positionMs: number
  /** The pointer is still dragging. */
  isHeld: boolean
}

interface FilmProgressProps {
  salonPlayer: SalonPlayer
  /** 0 while unknown. */
  durationMs: number
  /** Absent for those who can only watch. */
  onSeek?: (positionMs: number) => void
  /** Marks along the bar. */
  children?: ReactNode
}

/** The position of the film: the one part of the controls that renders again while it plays. */
export function FilmProgress({ salonPlayer, durationMs, onSeek, children }: FilmProgressProps) {
  const { t } = useI18nNamespace('cinema')
  const playedMs = useFilmPosition(salonPlayer)
  const { wish, setWish, seek } = useSeekWish(playedMs, onSeek)
  const isKnown = durationMs > 0
  const heldWithin = (ms: number) => Math.min(durationMs, Math.max(0, ms))
  const positionMs = isKnown ? heldWithin(wish?.positionMs ?? playedMs) : playedMs

  const timeAt = ({ currentTarget, clientX }: PointerEvent<HTMLElement>) => {
    const { left, width } = currentTarget.getBoundingClientRect()
    return heldWithin(((clientX - left) / width) * durationMs)
  }

  function onKeyDown(event: KeyboardEvent) {
    const target = {
      ArrowRight: positionMs + SEEK_STEP_MS,
      ArrowLeft: positionMs - SEEK_STEP_MS,
      Home: 0,
      End: durationMs,
    }[event.key]
    if (target === undefined) return
    event.preventDefault()
    // A key that is held down would seek through the whole film.
    if (isKnown && !event.repeat) seek(heldWithin(target))
  }

  const slider = onSeek && {
    role: 'slider',
    tabIndex: 0,
    onKeyDown,
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      if (!isKnown || event.button !== 0) return
      event.currentTarget.setPointerCapture?.(event.pointerId)
      setWish({ positionMs: timeAt(event), isHeld: true })
    },
    onPointerMove: (event: PointerEvent<HTMLElement>) => {
      if (wish?.isHeld) setWish({ positionMs: timeAt(event), isHeld: true })
    },
    onPointerUp: (event: PointerEvent<HTMLElement>) => {
      if (isKnown && event.button === 0) seek(timeAt(event))
    },
    onPointerCancel: () => setWish(null),
  }

  return (
    <div className="cin-film">
      <span className="cin-time">{formatPlaybackTime(positionMs)}</span>
      <div className="cin-progress">
        <div
          role="progressbar"
          {...slider}
          aria-label={t('controls.progress')}
          aria-valuemin={0}
          aria-valuemax={Math.floor(durationMs / 1000)}
          aria-valuenow={Math.floor(positionMs / 1000)}
          aria-valuetext={formatPlaybackTime(positionMs)}
          className={joinClassNames('cin-bar', slider && isKnown && 'is-open')}
        >
          <div className="cin-bar-track">
            <div className="cin-bar-fill" style={{ width: `${isKnown ? (positionMs / durationMs) * 100 : 0}%` }} />
          </div>
        </div>
        {children}
      </div>
      <span className="cin-time">{isKnown ? formatPlaybackTime(durationMs) : '–:––:––'}</span>
    </div>
  )
}

/** The place that the viewer has chosen while the film is not there yet. The next step starts from there. */
function useSeekWish(playedMs: number, send: ((positionMs: number) => void) | undefined) {
  const [wish, setWish] = useState<Wish | null>(null)
  const latestSend = useRef(send)
  latestSend.current = send
  const [paced] = useState(() => createPaced((positionMs: number) => latestSend.current?.(positionMs), SEEK_PACE_MS))
  useEffect(() => paced.stop, [paced])

  const isSent = wish !== null && !wish.isHeld
  const isThere = isSent && Math.abs(playedMs - wish.positionMs) < ARRIVED_MS
  useEffect(() => {
    if (isThere) setWish(null)
  }, [isThere])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each chosen place has its own time limit.
  useEffect(() => {
    if (!isSent) return
    const timer = setTimeout(() => setWish(null), WISH_MS)
    return () => clearTimeout(timer)
  }, [isSent, wish])

  return {
    wish,
    setWish,
    seek: (positionMs: number) => {
      setWish({ positionMs, isHeld: false })
      paced.send(positionMs)
    },
  }
}
