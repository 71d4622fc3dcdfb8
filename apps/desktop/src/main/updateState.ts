/** The states of the host's own update, and when it cannot update itself at all. */
import type { UpdateState } from '@kelva/shared/desktopBridge'

const MAX_MESSAGE = 300

export const INITIAL_UPDATE_STATE: UpdateState = { phase: 'idle' }

/**
 * Taken from the shared state type, so a reason has to be added there first.
 */
export type DisabledReason = Extract<UpdateState, { phase: 'disabled' }>['reason']

export type UpdateEvent =
  | { type: 'disable'; reason: DisabledReason }
  | { type: 'check' }
  | { type: 'available' | 'downloaded'; version: string }
  /** `at` in ms since 1970. */
  | { type: 'not-available'; at: number }
  | { type: 'progress'; percent: number; transferred: number; total: number; bytesPerSecond: number }
  | { type: 'error'; message: string }

/** Returns the same object when the event changes nothing. */
export function reduceUpdate(state: UpdateState, event: UpdateEvent): UpdateState {
  // Disabled is final: no event leads out of it.
  if (state.phase === 'disabled') return state
  // A downloaded update can be installed, whatever later checks say.
  if (state.phase === 'downloaded' && event.type !== 'downloaded' && event.type !== 'disable') return state
  switch (event.type) {
    case 'disable':
      return { phase: 'disabled', reason: event.reason }
    case 'check':
      // A check during a download would otherwise wipe the version and the progress that the state
      // holds.
      return state.phase === 'downloading' ? state : { phase: 'checking' }
    case 'available':
      return state.phase === 'downloading' ? state : { phase: 'available', version: event.version }
    case 'not-available':
      return { phase: 'not-available', checkedAt: event.at }
    case 'progress':
      // Progress events carry no version, so it is taken over from the state before: 'available'
      // with 1.1.0 becomes 'downloading' with 1.1.0. After a state without one, such as
      // 'checking', it is empty. Numbers are clamped, so 130 percent becomes 100.
      return {
        phase: 'downloading',
        version: 'version' in state ? state.version : '',
        percent: Math.min(100, Math.max(0, event.percent)),
        transferred: Math.max(0, event.transferred),
        total: Math.max(0, event.total),
        bytesPerSecond: Math.max(0, event.bytesPerSecond),
      }
    case 'downloaded':
      return { phase: 'downloaded', version: event.version }
    case 'error':
      return { phase: 'error', message: event.message.slice(0, MAX_MESSAGE) }
  }
}

/**
 * Gives the first reason that applies, or null if the host can update itself. The order decides
 * what is reported: a Store installation without a feed is 'store', not 'no-feed'.
 */
export function updateDisabledReason(installation: {
  store: boolean
  packaged: boolean
  forceDev: boolean
  feedUrl: string | null
  portable: boolean
  supported: boolean
}): DisabledReason | null {
  const { store, packaged, forceDev, feedUrl, portable, supported } = installation
  if (store) return 'store'
  if (!packaged && !forceDev) return 'dev'
  // An empty address counts as no feed, just like null.
  if (!feedUrl) return 'no-feed'
  return portable || !supported ? 'unsupported' : null
}
