/** The status that the user shows to others, chosen in the dock, the palette or the tray. */
import { onAccountChange } from '../core/account/accountReset'
import { useSessionStore } from '../core/account/session'
import { gateway, subscribeDispatch } from '../core/gateway/gateway'
import { GatewayOp } from '../core/gateway/protocol'
import { useGatewayStore } from '../core/realtime/store'

export const OWN_STATUSES = ['online', 'idle', 'dnd', 'invisible'] as const
export type OwnStatus = (typeof OWN_STATUSES)[number]

/** For so long READY may take to follow the return of the connection. */
const READY_WAIT_MS = 500

/** A choice made without a connection. It would be dropped on the way while the user believes to be invisible. */
let unsent: OwnStatus | null = null

/** Shows the status here at once and tells the server now, or as soon as there is a connection. */
export function setOwnStatus(status: OwnStatus): void {
  const { me, setMe } = useSessionStore.getState()
  if (me) setMe({ ...me, status })
  if (useGatewayStore.getState().connection === 'connected') {
    gateway.send(GatewayOp.PRESENCE_UPDATE, { status })
    unsent = null
  } else {
    unsent = status
  }
}

const sendUnsent = () => {
  if (unsent) setOwnStatus(unsent)
}

// Listeners run after READY has brought back the status that the server still knows.
subscribeDispatch((event) => {
  if (event === 'READY' || event === 'RESUMED') sendUnsent()
})

// A connection that has outlived a short loss of the network goes on without either event.
useGatewayStore.subscribe(({ connection }, before) => {
  if (unsent && connection === 'connected' && before.connection !== connection) setTimeout(sendUnsent, READY_WAIT_MS)
})

onAccountChange(() => {
  unsent = null
})
