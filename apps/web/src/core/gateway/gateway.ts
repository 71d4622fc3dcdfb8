/** The page's gateway connection, and where its events go: the store first, then the session, then the features. */

import type { GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { ReadyPayload, Snowflake, User } from '@kelva/contract/records'
import type { UserSettings } from '@kelva/contract/userSettings'
import { applyUserAppearance } from '../account/appearance'
import { useSessionStore } from '../account/session'
import { settingsHeard } from '../account/settingsWrites'
import { useGatewayStore } from '../realtime/store'
import { reportError } from '../server/monitoring'
import { setLanguage } from '../texts/i18n'
import { GatewayClient } from './client'

type DispatchListener = (event: string, data: unknown) => void
type RawListener = (op: number, data: unknown) => void

const dispatchListeners = new Set<DispatchListener>()
const rawListeners = new Set<RawListener>()

type EventListeners = { [Name in GatewayEventName]?: (data: GatewayEvents[Name]) => void }

/** Calls each function after its event, when the realtime store already shows it. Returns the function that ends it. */
export function onEvents(listeners: EventListeners): () => void {
  return subscribeDispatch((event, data) => {
    if (Object.hasOwn(listeners, event)) (listeners as Record<string, (data: unknown) => void>)[event]?.(data)
  })
}

/** Calls `listener` after every gateway event, when the realtime store already shows it. Returns the function that ends it. */
export function subscribeDispatch(listener: DispatchListener): () => void {
  dispatchListeners.add(listener)
  return () => void dispatchListeners.delete(listener)
}

/** Calls `listener` for frames that are no events, such as the cinema's. Returns the function that ends it. */
export function subscribeRaw(listener: RawListener): () => void {
  rawListeners.add(listener)
  return () => void rawListeners.delete(listener)
}

/** Applies an event of this tab's connection, or of the leading tab's. */
export function handleDispatch(event: string, delivered: unknown): void {
  const data = withOwnSettings(event, delivered)
  const { settings: before, apply } = useGatewayStore.getState()
  apply(event, data)
  updateSession(event, data, before)
  for (const listener of [...dispatchListeners]) listener(event, data)
}

/** An event may have left the server before a change of settings that this page shows already. */
function withOwnSettings(event: string, data: unknown): unknown {
  if (event === 'USER_SETTINGS_UPDATE') return settingsHeard(data as UserSettings)
  if (event !== 'READY') return data
  const ready = data as ReadyPayload
  return { ...ready, settings: settingsHeard(ready.settings) }
}

function updateSession(event: string, data: unknown, settingsBefore: UserSettings | null): void {
  const { me, setMe } = useSessionStore.getState()
  if (event === 'READY') {
    const { user, settings } = data as ReadyPayload
    setMe(user)
    applyUserAppearance(settings)
    if (user.locale === 'tr' || user.locale === 'en') void setLanguage(user.locale)
  } else if (event === 'USER_UPDATE') {
    const user = data as User
    if (me?.id === user.id) setMe({ ...me, ...user })
  } else if (event === 'USER_SETTINGS_UPDATE') {
    const settings = data as UserSettings
    applyUserAppearance(settings)
    // Chosen on another device.
    if (settingsBefore && settings.locale !== settingsBefore.locale) void setLanguage(settings.locale)
  }
}

// ── Bursts ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const myId = () => useSessionStore.getState().me?.id ?? null

interface WaitingEvent {
  event: string
  data: unknown
  owner: Snowflake | null
}

const waiting: WaitingEvent[] = []

/**
 * Applies an event in a turn of its own, together with those that have come by then. React takes fifty renderings without
 * a turn between them for an endless loop: in a burst of events it would give up, and the screen would lose some.
 */
function dispatchInTurn(event: string, data: unknown): void {
  waiting.push({ event, data, owner: myId() })
  // These belong to the state of the connection, which has just been told.
  if (event === 'READY' || event === 'RESUMED') applyWaiting()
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
  for (const { event, data, owner } of waiting.splice(0)) {
    if (owner !== myId()) continue
    try {
      handleDispatch(event, data)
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
