/** The page's gateway connection, and where its events go: the store first, then the session, then the features. */

import type { GatewayEvent, GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { Snowflake } from '@kelva/contract/records'
import type { UserSettings } from '@kelva/contract/userSettings'
import { applyUserAppearance } from '../account/appearance'
import { useSessionStore } from '../account/session'
import { settingsHeard } from '../account/settingsWrites'
import { useGatewayStore } from '../realtime/store'
import { reportError } from '../server/monitoring'
import { setLanguage } from '../texts/i18n'
import { GatewayClient } from './client'

/** What is done about events, by their names. */
export type EventListeners = { [Name in GatewayEventName]?: (data: GatewayEvents[Name]) => void }
type AnyEventListener = (event: GatewayEvent) => void
type RawListener = (op: number, data: unknown) => void

const eventListeners = new Set<AnyEventListener>()
const rawListeners = new Set<RawListener>()

/** Calls each function after its event, when the realtime store already shows it. Returns the function that ends it. */
export function onEvents(listeners: EventListeners): () => void {
  return onAnyEvent(([name, data]) => {
    if (Object.hasOwn(listeners, name)) (listeners[name] as ((data: unknown) => void) | undefined)?.(data)
  })
}

/** The same for a function that takes every event, for those who keep a list of names. */
export function onAnyEvent(listener: AnyEventListener): () => void {
  eventListeners.add(listener)
  return () => void eventListeners.delete(listener)
}

/** Calls `listener` for frames that are no events, such as the cinema's. Returns the function that ends it. */
export function subscribeRaw(listener: RawListener): () => void {
  rawListeners.add(listener)
  return () => void rawListeners.delete(listener)
}

/** Applies an event of this tab's connection, or of the leading tab's. */
export function handleDispatch(...delivered: GatewayEvent): void {
  const event = withOwnSettings(delivered)
  const { settings: before, apply } = useGatewayStore.getState()
  apply(...event)
  updateSession(event, before)
  const failures: unknown[] = []
  for (const listener of [...eventListeners]) {
    try {
      listener(event)
    } catch (error) {
      failures.push(error)
    }
  }
  // Once all have heard of the event: the others have nothing to do with it.
  if (failures.length > 0) throw failures[0]
}

/** An event may have left the server before a change of settings that this page shows already. */
function withOwnSettings(event: GatewayEvent): GatewayEvent {
  const [name, data] = event
  if (name === 'USER_SETTINGS_UPDATE') return [name, settingsHeard(data)]
  return name === 'READY' ? [name, { ...data, settings: settingsHeard(data.settings) }] : event
}

function updateSession([name, data]: GatewayEvent, settingsBefore: UserSettings | null): void {
  const { me, setMe } = useSessionStore.getState()
  if (name === 'READY') {
    const { user, settings } = data
    setMe(user)
    applyUserAppearance(settings)
    if (user.locale === 'tr' || user.locale === 'en') void setLanguage(user.locale)
  } else if (name === 'USER_UPDATE') {
    if (me?.id === data.id) setMe({ ...me, ...data })
  } else if (name === 'USER_SETTINGS_UPDATE') {
    applyUserAppearance(data)
    // Chosen on another device.
    if (settingsBefore && data.locale !== settingsBefore.locale) void setLanguage(data.locale)
  }
}

// ── Bursts ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const myId = () => useSessionStore.getState().me?.id ?? null

interface WaitingEvent {
  event: GatewayEvent
  owner: Snowflake | null
}

const waiting: WaitingEvent[] = []

/**
 * Applies an event in a turn of its own, together with those that have come by then. React takes fifty renderings without
 * a turn between them for an endless loop: in a burst of events it would give up, and the screen would lose some.
 */
function dispatchInTurn(name: string, data: unknown): void {
  // The server keeps to the contract. Nobody listens to names that this version does not know.
  waiting.push({ event: [name, data] as GatewayEvent, owner: myId() })
  // These belong to the state of the connection, which has just been told.
  if (name === 'READY' || name === 'RESUMED') applyWaiting()
  else if (waiting.length === 1) inNextTurn(applyWaiting)
}

/** A timer would let a hidden page wait, and its notifications with it. */
function inNextTurn(callback: () => void): void {
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => {
    port1.close()
    callback()
  }
  port2.postMessage(null)
}

function applyWaiting(): void {
  for (const { event, owner } of waiting.splice(0)) {
    if (owner !== myId()) continue
    try {
      handleDispatch(...event)
    } catch (error) {
      reportError(error)
    }
  }
}

export const gateway = new GatewayClient({
  getToken: () => useSessionStore.getState().accessToken,
  getUserId: myId,
  onSessionExpired: () => useSessionStore.getState().clear(true),
  snapshot: () => {
    // The tab that asks has missed them.
    applyWaiting()
    return useGatewayStore.getState().snapshot()
  },
  onState: (state) => useGatewayStore.getState().setConnection(state),
  onRaw: (op, data) => {
    for (const listener of [...rawListeners]) listener(op, data)
  },
  onDispatch: dispatchInTurn,
})
