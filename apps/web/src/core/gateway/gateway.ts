/** The page's gateway connection, and where its events go: the store first, then the session, then the features. */
import { applyUserAppearance } from '../account/appearance'
import { useSessionStore } from '../account/session'
import type { UserSettings } from '../account/settings'
import { settingsHeard } from '../account/settingsWrites'
import { useGatewayStore } from '../realtime/store'
import type { ReadyPayload, User } from '../records'
import { setLanguage } from '../texts/i18n'
import { GatewayClient } from './client'

type DispatchListener = (event: string, data: unknown) => void
type RawListener = (op: number, data: unknown) => void

const dispatchListeners = new Set<DispatchListener>()
const rawListeners = new Set<RawListener>()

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

export const gateway = new GatewayClient({
  getToken: () => useSessionStore.getState().accessToken,
  getUserId: () => useSessionStore.getState().me?.id ?? null,
  onSessionExpired: () => useSessionStore.getState().clear(true),
  snapshot: () => useGatewayStore.getState().snapshot(),
  onState: (state) => useGatewayStore.getState().setConnection(state),
  onRaw: (op, data) => {
    for (const listener of [...rawListeners]) listener(op, data)
  },
  onDispatch: handleDispatch,
})
