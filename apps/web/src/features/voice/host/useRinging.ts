import { useEffect } from 'react'
import { soundCues } from '../../../core/notifications/sounds'

const LOCK = 'kelva-ring'
/** Tabs that can surely be heard come first. */
const UNSURE_DELAY_MS = 300

/** Rings while asked to. Every tab shows the call, one of them rings. */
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
  // Browsers keep a page silent that nobody has used yet.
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
    // The call was over before this tab's turn came.
  }
}
