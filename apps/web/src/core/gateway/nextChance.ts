import { MINUTE_MS } from '@kelva/contract/durations'
import { useGatewayStore } from '../realtime/store'

/** For how long something that did not reach the server is tried again without being asked. */
export const RETRIED_FOR_MS = 10 * MINUTE_MS

/** The gateway may be connected all the while: some requests fail, or the loss was not noticed yet. */
const PAUSE_MS = 10_000

let next: Promise<void> | null = null

/** Resolves when what did not reach the server can be tried again: with the next connection, or after a pause. */
export function nextChance(): Promise<void> {
  next ??= new Promise<void>((resolve) => {
    const isConnected = () => useGatewayStore.getState().connection === 'connected'
    const end = () => {
      clearTimeout(timer)
      stop()
      next = null
      resolve()
    }
    const timer = setTimeout(() => isConnected() && end(), PAUSE_MS / 2 + Math.random() * PAUSE_MS)
    const stop = useGatewayStore.subscribe(({ connection }, before) => {
      if (connection === 'connected' && before.connection !== 'connected') end()
    })
  })
  return next
}
