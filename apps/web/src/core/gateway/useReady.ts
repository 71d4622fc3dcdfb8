import { useEffect, useLayoutEffect, useRef } from 'react'
import { onEvents } from './gateway'

/**
 * Runs `callback` after every new gateway session. The server then knows nothing of what a screen asked for or subscribed
 * to before, so whoever asks once has to ask again here.
 */
export function useAfterReady(callback: () => void): void {
  const latest = useRef(callback)
  // At once: a session may begin before the browser has had time for the other effects.
  useLayoutEffect(() => {
    latest.current = callback
  })
  useEffect(() => onEvents({ READY: () => latest.current() }), [])
}

/**
 * Runs `callback` whenever the connection stands again, in a new session or the old one. Operations that were sent while
 * it was down are lost, so a screen that relies on one sends it here once more.
 */
export function useAfterConnect(callback: () => void): void {
  const latest = useRef(callback)
  // At once: a session may begin before the browser has had time for the other effects.
  useLayoutEffect(() => {
    latest.current = callback
  })
  useEffect(() => {
    const tell = () => latest.current()
    return onEvents({ READY: tell, RESUMED: tell })
  }, [])
}
