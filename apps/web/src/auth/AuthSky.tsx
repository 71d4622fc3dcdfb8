import { joinClassNames } from '@kelva/ui'
import { type CSSProperties, memo } from 'react'
import { makeStarField, type Star } from './starField'

const FAR_STARS = makeStarField(41, 46, 52, [1, 1.8])
const NEAR_STARS = makeStarField(97, 22, 46, [1.8, 2.8])

/**
 * Everything that moves without end does so in small steps, all at the same moments. The steps are too small to be
 * seen, but a computer without a graphics card, which redraws the window at each of them, needs a tenth of the time.
 */
const STEPS_PER_S = 10

/** React handles an event at the end of every turn of an animation, so one turn holds this many twinklings. */
const TWINKLINGS_A_TURN = 10

/** A twinkling of about this period and head start, in whole steps to its middle and back. */
function twinkling(period: number, headStart: number): CSSProperties {
  const half = Math.round((period * STEPS_PER_S) / 2)
  return {
    animationDuration: `${(2 * half * TWINKLINGS_A_TURN) / STEPS_PER_S}s`,
    animationDelay: `${-Math.round(headStart * STEPS_PER_S) / STEPS_PER_S}s`,
    animationTimingFunction: `steps(${half})`,
  }
}

/** Where each meteor starts in percent, how often it falls and when it first does, in seconds. */
const METEORS = [
  { x: 18, y: 10, cycle: 13, delay: 3 },
  { x: 52, y: 6, cycle: 19, delay: 10 },
  { x: 34, y: 20, cycle: 29, delay: 21 },
]

/** The sky is clear in the upper part of the window and fades out towards the horizon. */
const CLEAR_TO = 30
const HORIZON = 52
const fadeAt = (y: number) => Math.min(1, Math.max(0, (HORIZON - y) / (HORIZON - CLEAR_TO)))

function StarLayer({ stars, depth }: { stars: Star[]; depth: 'far' | 'near' }) {
  return (
    <div className={`auth-sky-layer auth-sky-layer--${depth}`}>
      {stars.map(({ x, y, size, opacity, twinkle, delay }) => (
        <span
          key={`${x} ${y}`}
          className={joinClassNames('auth-star', twinkle > 0 && 'is-twinkling')}
          style={
            {
              left: `${x}%`,
              top: `${y}%`,
              width: size,
              height: size,
              '--o': opacity,
              '--fade': fadeAt(y),
              ...(twinkle > 0 && twinkling(twinkle, delay)),
            } as CSSProperties
          }
        />
      ))}
    </div>
  )
}

/** Two layers of stars that drift past each other, and now and then a meteor. */
export const AuthSky = memo(function AuthSky() {
  return (
    <div className="auth-sky">
      <div className="auth-sky-glow" />
      <StarLayer stars={FAR_STARS} depth="far" />
      <StarLayer stars={NEAR_STARS} depth="near" />
      {METEORS.map(({ x, y, cycle, delay }) => (
        <span
          key={cycle}
          className="auth-meteor"
          style={{ left: `${x}%`, top: `${y}%`, animationDuration: `${cycle}s`, animationDelay: `${delay}s` }}
        />
      ))}
    </div>
  )
})
