import { GatewayOp } from '@kelva/contract/protocol'
import { useGatewayStore } from '../realtime/store'
import { gateway, subscribeRaw } from './gateway'

const PATIENCE_MS = 1500

/** The server's time minus this device's, as last measured. */
let offsetMs = 0

/** The server's time, for ends that it watches: a device's clock may be hours off, and counts only without an answer. */
export function serverNow(): Promise<number> {
  if (useGatewayStore.getState().connection !== 'connected') return Promise.resolve(Date.now() + offsetMs)
  return new Promise((resolve) => {
    const sentAt = Date.now()
    const end = () => {
      clearTimeout(timer)
      stopListening()
      resolve(Date.now() + offsetMs)
    }
    const timer = setTimeout(end, PATIENCE_MS)
    const stopListening = subscribeRaw((op, data) => {
      if (op !== GatewayOp.CINEMA) return
      const { t, c, s } = data as { t: string; c?: number; s?: number }
      if (t !== 'pong' || c !== sentAt || typeof s !== 'number') return
      offsetMs = s - (sentAt + Date.now()) / 2
      end()
    })
    // The cinema's clock asks the same, and leaves this number free.
    gateway.send(GatewayOp.CINEMA, { t: 'ping', n: 0, c: sentAt })
  })
}
