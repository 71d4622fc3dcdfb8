import { ipcRenderer } from 'electron'
import type { Channel } from '../ipc'

/** Hands each message's payload on, never the runtime's event with the sender in it. Returns the function that ends it. */
export function on<Payload>(channel: Channel, listener: (payload: Payload) => void): () => void {
  const receive = (_event: unknown, payload: Payload) => listener(payload)
  ipcRenderer.on(channel, receive)
  return () => {
    ipcRenderer.off(channel, receive)
  }
}
