/** The page's gateway connection, and where its events go: the store first, then the session, then the features. */

import type { GatewayEvent, GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { UserSettings } from '@kelva/contract/userSettings'
import { applyUserAppearance } from '../account/appearance'
import { useSessionStore } from '../account/session'
import { settingsHeard } from '../account/settingsWrites'
import { useGatewayStore } from '../realtime/store'
import { setLanguage } from '../texts/i18n'
import { gateway, receiveGateway } from './connection'
import { createTurns, guarded } from './turns'

/** The functions to call for events, by the names of these. */
export type EventListeners = { [Name in GatewayEventName]?: (data: GatewayEvents[Name]) => void }
type AnyEventListener = (event: GatewayEvent) => void
type RawListener = (op: number, data: unknown) => void

/** What people are told of, and only events tell it. The code that announces it is loaded after the first page. */
const NEWS = [
  'MESSAGE_CREATE',
  'NOTIFICATION_CREATE',
  'CALL_CREATE',
  'REPORT_CREATE',
  'RAID_ALERT',
  // Changes what an alert says.
  'SAFETY_UPDATE',
  'WALLET_UPDATE',
  'ARENA_MATCH_CONFIRMED',
  'ARENA_MATCH_CANCELLED',
  'ARENA_RATING_PENDING',
  'ARENA_LISTING_UPDATE',
] as const
const MAX_KEPT_NEWS = 100

const eventListeners = new Set<AnyEventListener>()
const rawListeners = new Set<RawListener>()

/** Calls each function after its event, when the realtime store already shows it. Returns the function that ends it. */
export function onEvents(listeners: EventListeners): () => void {
  return onAnyEvent((event) => hearEvent(listeners, event))
}

/** Calls the one function that is for the event, if there is one. */
export function hearEvent(listeners: EventListeners, [name, data]: GatewayEvent): void {
  if (Object.hasOwn(listeners, name)) (listeners[name] as ((data: unknown) => void) | undefined)?.(data)
}

/** The same for a function that takes every event, for those who keep a list of names. */
export function onAnyEvent(listener: AnyEventListener): () => void {
  eventListeners.add(listener)
  return () => void eventListeners.delete(listener)
}

const unannounced = new Set<GatewayEventName>(NEWS)
let keptNews: readonly GatewayEvent[] = []

/**
 * Like `onEvents`, for the code that announces news: what has come since READY is told first, and only once. So each
 * name has one place that listens in this way.
 */
export function onNews(listeners: Pick<EventListeners, (typeof NEWS)[number]>): () => void {
  const names = NEWS.filter((name) => name in listeners)
  const missed = keptNews.filter(([name]) => name in listeners)
  keptNews = keptNews.filter((news) => !missed.includes(news))
  for (const name of names) unannounced.delete(name)
  const stop = onEvents(listeners)
  for (const news of missed) guarded(() => hearEvent(listeners, news))
  return () => {
    stop()
    for (const name of names) unannounced.add(name)
  }
}

function keepNews(event: GatewayEvent): void {
  const [name, data] = event
  if (name === 'READY') keptNews = []
  // Messages in communities are announced by their notifications.
  const isNews = unannounced.has(name) && !(name === 'MESSAGE_CREATE' && data.communityId)
  if (isNews) keptNews = [...keptNews, event].slice(-MAX_KEPT_NEWS)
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
  tellListeners(event)
}

function tellListeners(event: GatewayEvent): void {
  keepNews(event)
  const failures: unknown[] = []
  for (const listener of [...eventListeners]) {
    try {
      listener(event)
    } catch (error) {
      failures.push(error)
    }
  }
  // Thrown only now that all listeners were called, since one's error must not affect the others.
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

const myId = () => useSessionStore.getState().me?.id ?? null
const { applyTogether } = useGatewayStore.getState()
const { dispatchInTurn, applyWaiting } = createTurns({ ownerId: myId, handleDispatch, applyTogether, tellListeners })

export {
  /** Applies what has arrived already. */
  applyWaiting,
  gateway,
}

receiveGateway({
  snapshot: () => {
    // The tab that asks has missed the waiting events, so they are applied first.
    applyWaiting()
    return useGatewayStore.getState().snapshot()
  },
  onState: (state) => useGatewayStore.getState().setConnection(state),
  onRaw: (op, data) => {
    for (const listener of [...rawListeners]) listener(op, data)
  },
  onDispatch: dispatchInTurn,
})

// Empties the state with its session, also on pages without the signed-in frame.
useSessionStore.subscribe(({ me }, { me: before }) => {
  if (!before || me) return
  keptNews = []
  useGatewayStore.getState().reset()
})
