/** The mute of notifications on this computer, set in the tray. The account's own settings know nothing of it. */
import { create } from 'zustand'

const MUTE_KEY = 'kelva.desktop.notificationsMutedUntil'
const UNTIL_TAKEN_BACK = -1

function readDeadline(): number | null {
  try {
    const until = Number(localStorage.getItem(MUTE_KEY))
    return until === UNTIL_TAKEN_BACK || (Number.isFinite(until) && until > Date.now()) ? until : null
  } catch {
    return null
  }
}

/** `until` is in ms since 1970, −1 until the mute is taken back, or null without one. */
export const useNotificationMute = create<{ until: number | null }>()(() => ({ until: readDeadline() }))

export function notificationsMuted(now = Date.now()): boolean {
  const { until } = useNotificationMute.getState()
  return until !== null && (until === UNTIL_TAKEN_BACK || until > now)
}

/** Mutes for some minutes, or with null until it is ended; 0 ends it. */
export function setNotificationMute(minutes: number | null): void {
  const until = minutes === null ? UNTIL_TAKEN_BACK : minutes > 0 ? Date.now() + minutes * 60_000 : null
  useNotificationMute.setState({ until })
  try {
    if (until === null) localStorage.removeItem(MUTE_KEY)
    else localStorage.setItem(MUTE_KEY, String(until))
  } catch {
    // The mute then ends with the page.
  }
}

/** Ends a mute whose time is over. */
export function expireNotificationMute(): void {
  if (useNotificationMute.getState().until !== null && !notificationsMuted()) setNotificationMute(0)
}
