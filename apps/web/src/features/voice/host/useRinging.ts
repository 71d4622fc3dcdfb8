import { useEffect } from 'react'
import { soundCues } from '../../../core/notifications/sounds'

const LOCK = 'kelva-ring'
/** Tabs that can certainly play sound come first. */
const UNSURE_DELAY_MS = 300

/** Rings while `isRinging` is true. Every tab shows the call, but only one rings. */
export function useRinging(isRinging: boolean): void {
  useEffect(() => {
    if (!isRinging) return
    const end = new AbortController()
    void ringAlone(end.signal)
    return () => {
      end.abort()
      soundCues.stopRing()
    }
  }, [isRinging])
}

async function ringAlone(signal: AbortSignal): Promise<void> {
  const ring = () => {
    if (!signal.aborted) soundCues.startRing()
  }
  if (!navigator.locks) return ring()
  // Browsers keep a page silent that has not been used yet.
  if (document.hidden || navigator.userActivation?.hasBeenActive === false) {
    await new Promise((resolve) => setTimeout(resolve, UNSURE_DELAY_MS))
  }
  const ended = new Promise<void>((resolve) => signal.addEventListener('abort', () => resolve(), { once: true }))
  try {
    await navigator.locks.request(LOCK, { signal }, () => {
      ring()
      return ended
    })
  } catch {
    // The call ended before it was this tab's turn.
  }
}
