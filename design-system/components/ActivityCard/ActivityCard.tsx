/*
 * Shows an activity with a scene, a label for its kind, the time since it began and, if given, its
 * progress. Unknown types still work, with a general scene, icon and label. The elapsed time comes
 * from a timer kept in useElapsed, which runs only while there is something to count.
 */
import { joinFacts } from '@kelva/shared/writingDirection'
import { type ReactNode, useEffect, useState } from 'react'
import { ACTIVITY_ICONS, formatElapsed } from '../../activity'
import { Scene, type SceneKind } from '../../art/Scene'
import { joinClassNames } from '../../joinClassNames'
import { type UiText, useUiText } from '../../locale'
import type { ActivityView } from '../../views'
import { Icon } from '../Icon/Icon'
import './ActivityCard.css'

const TICK_MS = 30_000
const ICON_SIZE = 22

/**
 * A type without an entry gets the `nebula` scene; a `scene` on the activity itself goes first.
 */
const SCENES: Partial<Record<string, SceneKind>> = {
  playing: 'peaks',
  listening: 'dusk',
  watching: 'ocean',
  streaming: 'arena',
  coding: 'city',
}
/**
 * The types that have a label of their own; the rest are looked up as `other`, so no text key is
 * built from an unknown type.
 */
const NAMED_KINDS: ReadonlySet<string> = new Set(['playing', 'listening', 'watching', 'streaming', 'coding'])

export interface ActivityCardProps {
  activity: ActivityView & { scene?: SceneKind }
  /** How far it is, in percent. */
  progress?: number | null
  /** Shown at the end of the card. */
  action?: ReactNode
  /** Stops the clock at this moment, in ms since 1970. */
  now?: number
  className?: string
}

/** What a person is doing, with a picture of it and for how long. */
export function ActivityCard({ activity, progress, action, now, className }: ActivityCardProps) {
  const text = useUiText()
  const { type, name, detail, scene = SCENES[type] ?? 'nebula' } = activity
  // A missing start becomes NaN, just like an unreadable date. Null passed to Date directly would
  // mean 1970 and show decades.
  const startedAt = new Date(activity.startedAt ?? Number.NaN).getTime()
  const elapsed = useElapsed(startedAt, now, text)
  const kind = NAMED_KINDS.has(type) ? type : 'other'
  return (
    <div className={joinClassNames('qv-act', className)}>
      <div className="qv-act-art" aria-hidden="true">
        <Scene kind={scene} seed={name.length} />
        <Icon name={ACTIVITY_ICONS[type] ?? 'sparkle'} size={ICON_SIZE} />
      </div>
      <div className="qv-act-body">
        <div className="qv-act-kind qv-t-micro">
          {type === 'streaming' && <span className="qv-act-live" aria-hidden="true" />}
          {text(`identity.activity.kind.${kind}`)}
        </div>
        <div className="qv-t-label qv-truncate" title={name}>
          {name}
        </div>
        {(detail || elapsed) && <div className="qv-t-caption qv-c-2 qv-truncate">{joinFacts(detail, elapsed)}</div>}
        {typeof progress === 'number' && <Progress value={Math.min(100, Math.max(0, progress))} />}
      </div>
      {action}
    </div>
  )
}

/**
 * Returns null without a valid start, and the card then leaves the time out.
 */
function useElapsed(startedAt: number, fixedNow: number | undefined, text: UiText): string | null {
  const hasStart = !Number.isNaN(startedAt)
  // A fixed moment needs no timer, because the result cannot change.
  const ticks = hasStart && fixedNow === undefined
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!ticks) return
    // The stored time may be as old as the first render when ticking starts later; this saves
    // waiting up to 30 seconds for a correct value.
    setNow(Date.now())
    const timer = setInterval(() => setNow(Date.now()), TICK_MS)
    return () => clearInterval(timer)
  }, [ticks])
  return hasStart ? formatElapsed(text, (fixedNow ?? now) - startedAt) : null
}

/**
 * Expects a value already held within 0 and 100, as the card does: 130 arrives as 100. Only the
 * spoken value is rounded, so 33.4 is announced as 33 and drawn 33.4% wide.
 */
function Progress({ value }: { value: number }) {
  const text = useUiText()
  return (
    <div
      className="qv-act-progress"
      role="progressbar"
      aria-label={text('identity.activity.progress')}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(value)}
    >
      <span style={{ width: `${value}%` }} />
    </div>
  )
}
