/** The status that the user shows to others, chosen in the dock, the palette or the tray. */

import { GatewayOp } from '@kelva/contract/protocol'
import { onAccountChange } from '../core/account/accountReset'
import { useSessionStore } from '../core/account/session'
import { gateway, onEvents } from '../core/gateway/gateway'
import { useGatewayStore } from '../core/realtime/store'

export const OWN_STATUSES = ['online', 'idle', 'dnd', 'invisible'] as const
export type OwnStatus = (typeof OWN_STATUSES)[number]

/** How long READY may take after the return of the connection. */
const READY_WAIT_MS = 500

/** A dead connection is noticed within this time, so whatever was sent before that has arrived. */
const CERTAIN_AFTER_MS = 90_000

/**
 * The choice that the server has not confirmed. Without a connection, or on one that is dying unnoticed, it would be
 * lost while the user believes to be invisible.
 */
let unconfirmed: OwnStatus | null = null
let certainty: ReturnType<typeof setTimeout> | undefined

function keepUntilConfirmed(status: OwnStatus | null): void {
  clearTimeout(certainty)
  unconfirmed = status
}

/** Shows the status here at once and tells the server now, and again after a connection that may have swallowed it. */
export function setOwnStatus(status: OwnStatus): void {
  keepUntilConfirmed(status)
  showUnconfirmed()
  if (useGatewayStore.getState().connection !== 'connected') return
  gateway.send(GatewayOp.PRESENCE_UPDATE, { status })
  certainty = setTimeout(() => keepUntilConfirmed(null), CERTAIN_AFTER_MS)
}

/** Answers and events that left the server earlier still contain the old status. */
function showUnconfirmed(): void {
  const { me, setMe } = useSessionStore.getState()
  if (me && unconfirmed && me.status !== unconfirmed) setMe({ ...me, status: unconfirmed })
}

useSessionStore.subscribe(showUnconfirmed)

const sendAgain = () => {
  if (unconfirmed) setOwnStatus(unconfirmed)
}

onEvents({
  // Listeners run after READY has brought back the status that the server still knows.
  READY: sendAgain,
  RESUMED: sendAgain,
  PRESENCE_UPDATE({ userId, status }) {
    const { me, setMe } = useSessionStore.getState()
    if (userId !== me?.id) return
    const told = status === 'offline' ? 'invisible' : status
    if (told === unconfirmed) keepUntilConfirmed(null)
    // Chosen on another device; no other event tells of it.
    else if (!unconfirmed && told !== me.status) setMe({ ...me, status: told })
  },
})

useGatewayStore.subscribe(({ connection }, before) => {
  if (connection === before.connection) return
  clearTimeout(certainty)
  // A connection that has survived a short loss of the network continues without either event.
  if (unconfirmed && connection === 'connected') certainty = setTimeout(sendAgain, READY_WAIT_MS)
})

onAccountChange(() => keepUntilConfirmed(null))
