import { useSyncExternalStore } from 'react'

const CHECK_MS = 30_000

const listeners = new Set<() => void>()
let timer: ReturnType<typeof setInterval> | undefined

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  timer ??= setInterval(() => {
    for (const notify of [...listeners]) notify()
  }, CHECK_MS)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    clearInterval(timer)
    timer = undefined
  }
}

/** Draws its component again at midnight, when "today" becomes "yesterday". One timer serves the whole page. */
export const useToday = (): string => useSyncExternalStore(subscribe, () => new Date().toDateString())
