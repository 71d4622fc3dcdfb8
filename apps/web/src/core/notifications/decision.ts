/** Whether what has happened may sound, and whether it may show as a system notification. */
import type { NotificationSetting, PresenceStatus, Snowflake } from '@kelva/contract/records'
import type { SystemNotificationPermission } from './systemNotifications'

/** Between two notifications from one place. */
const SHOW_PAUSE_MS = 10_000
const MAX_THROTTLED = 200

/** What has happened, where, and which notifications the user wants. */
export interface Occasion {
  /** A message in a conversation, a starting event, an incoming call, or a call by name. */
  kind: 'dm' | 'mention' | 'reply' | 'event' | 'call'
  /** Where it has happened: a channel, a conversation or an event. */
  channelId: string | null
  /** Addressed to the user in person. */
  direct: boolean
  status: PresenceStatus
  /** Quiet hours are in force, and this may not break them. */
  quiet: boolean
  /** The user looks at this page, or at another tab of it. */
  focused: boolean
  /** What that page shows. */
  activeChannelId: Snowflake | null
  muted: boolean
  level: Exclude<NotificationSetting['level'], 'INHERIT'>
  now: number
}

export interface NotificationCandidate extends Occasion {
  permission: SystemNotificationPermission
  desktopEnabled: boolean
  eventReminders: boolean
  dndAllowCalls: boolean
  /** When each place last showed a notification. */
  lastShown: ReadonlyMap<string, number>
  throttleMs?: number
}

export type NotificationDecision =
  | { show: true }
  | {
      show: false
      reason: 'permission' | 'disabled' | 'quiet' | 'dnd' | 'reminders' | 'focused' | 'level' | 'muted' | 'throttled'
    }

const isInSight = ({ focused, channelId, activeChannelId }: Occasion) =>
  focused && channelId !== null && channelId === activeChannelId

function wasHeardWithin(times: ReadonlyMap<string, number>, key: string | null, now: number, pauseMs: number): boolean {
  const time = key === null ? undefined : times.get(key)
  // A clock that was set back must not suppress notifications until it has caught up.
  return time !== undefined && time <= now && now - time < pauseMs
}

function whyNot(candidate: NotificationCandidate) {
  const { kind, status, level, muted, now } = candidate
  if (candidate.permission !== 'granted') return 'permission'
  if (!candidate.desktopEnabled) return 'disabled'
  if (candidate.quiet) return 'quiet'
  if (status === 'dnd' && !(kind === 'call' && candidate.dndAllowCalls)) return 'dnd'
  if (kind === 'event' && !candidate.eventReminders) return 'reminders'
  if (kind !== 'call' && isInSight(candidate)) return 'focused'
  if (kind !== 'event' && kind !== 'call') {
    if (level === 'NONE') return 'level'
    const isPersonal = kind === 'reply' || candidate.direct
    if (muted && !isPersonal) return 'muted'
    if (kind === 'dm' && level === 'MENTIONS' && !isPersonal) return 'level'
  }
  const { lastShown, channelId, throttleMs = SHOW_PAUSE_MS } = candidate
  return wasHeardWithin(lastShown, channelId, now, throttleMs) ? 'throttled' : null
}

export function decideNotification(candidate: NotificationCandidate): NotificationDecision {
  const reason = whyNot(candidate)
  return reason ? { show: false, reason } : { show: true }
}

/** Whether an occasion may sound; it may do so without showing, and show without a sound. */
export function mayChime(occasion: Occasion, throttle: NotificationThrottle): boolean {
  const { status, quiet, level, muted, direct, kind, channelId, now } = occasion
  return (
    !quiet &&
    status !== 'dnd' &&
    !isInSight(occasion) &&
    level !== 'NONE' &&
    (!muted || direct || kind === 'reply') &&
    !throttle.holds(channelId, now)
  )
}

/** When each place last sounded or showed something. What has no place is never held back. */
export class NotificationThrottle {
  readonly times = new Map<string, number>()

  constructor(private readonly pauseMs = SHOW_PAUSE_MS) {}

  holds(key: string | null, now: number): boolean {
    return wasHeardWithin(this.times, key, now, this.pauseMs)
  }

  record(key: string | null, now: number): void {
    if (!key) return
    this.times.set(key, now)
    if (this.times.size <= MAX_THROTTLED) return
    for (const [old, time] of this.times) if (now - time >= this.pauseMs) this.times.delete(old)
  }
}
