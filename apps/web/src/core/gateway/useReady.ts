import { useEffect, useLayoutEffect, useRef } from 'react'
import { onEvents } from './gateway'

/**
 * Runs `callback` after every new gateway session. The server then knows no earlier requests or subscriptions, so
 * screens that need them have to send them again here.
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
 * Runs `callback` whenever there is a connection again, in a new session or the old one. Operations that were sent
 * meanwhile are lost, so a screen that relies on one sends it again here.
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
