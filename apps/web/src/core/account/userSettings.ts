/** Reading and writing the signed-in user's settings record. */

import type { UserSettings, UserSettingsPatch } from '@kelva/contract/userSettings'
import { useToast } from '@kelva/ui'
import { useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useGatewayStore } from '../realtime/store'
import { api } from '../server/api'
import { apiErrorText } from '../server/errorTexts'
import { queryClient } from '../server/queryClient'
import { i18n } from '../texts/i18n'
import { onAccountChange } from './accountReset'
import { applyUserAppearance } from './appearance'
import { useSessionStore } from './session'
import { beginSettingsRequest, type SettingsRequest, unheardSettings } from './settingsWrites'

const FRESH_MS = 60_000
const PATH = '/users/@me/settings'

export const USER_SETTINGS_KEY = ['users', '@me', 'settings'] as const

/** The realtime store's record; before the gateway has delivered one, the record that the server answers. */
export function useUserSettings() {
  const live = useGatewayStore((state) => state.settings)
  const query = useQuery({
    queryKey: USER_SETTINGS_KEY,
    queryFn: ({ signal }) => api.get<UserSettings>(PATH, { signal }),
    staleTime: FRESH_MS,
    enabled: live === null,
  })
  return {
    settings: live ?? query.data ?? null,
    isPending: live === null && query.isPending,
    isError: live === null && query.isError,
    error: query.error,
    refetch: query.refetch,
  }
}

export const currentUserSettings = (): UserSettings | null =>
  useGatewayStore.getState().settings ?? queryClient.getQueryData<UserSettings>(USER_SETTINGS_KEY) ?? null

/** Makes a full record the one that every screen reads, and the page look like it. */
export function commitUserSettings(record: UserSettings): void {
  useGatewayStore.setState({ settings: record })
  queryClient.setQueryData(USER_SETTINGS_KEY, record)
  applyUserAppearance(record)
}

/**
 * What to change: the changed fields, or a function that returns them for the newest record. Values that are always
 * sent whole, such as `sounds`, `quietHours` and lists, need a function: the record on the screen may be old.
 */
export type SettingsChange = UserSettingsPatch | ((newest: UserSettings) => UserSettingsPatch)

/**
 * Changes settings, at once on this page and then on the server, and resolves with the server's record. After a failure
 * it calls `onFailure`, brings the server's record back and resolves with null.
 */
export async function saveUserSettings(
  change: SettingsChange,
  onFailure: (error: unknown) => void = () => {},
): Promise<UserSettings | null> {
  const userId = () => useSessionStore.getState().me?.id
  const owner = userId()
  // After a change of account this page must not show the record any more.
  const show = (record: UserSettings | null) => {
    if (record && userId() === owner) commitUserSettings(record)
  }
  const read = async () => {
    const reading = beginSettingsRequest(currentUserSettings())
    return reading.succeeded(await api.get<UserSettings>(PATH))
  }
  let request: SettingsRequest | undefined
  let endTurn = () => {}
  try {
    const patch = typeof change === 'function' ? change(currentUserSettings() ?? (await api.get(PATH))) : change
    request = beginSettingsRequest(currentUserSettings(), patch)
    show(request.begun)
    endTurn = await nextTurn()
    if (userId() !== owner) return null
    const saved = await api.patch<UserSettings>(PATH, patch)
    show(request.succeeded(saved))
    return saved
  } catch (error) {
    if (userId() !== owner) return null
    onFailure(error)
    show(request?.failed() ?? null)
    show(await read().catch(() => null))
    return null
  } finally {
    endTurn()
  }
}

let lastTurn = Promise.resolve()
onAccountChange(() => {
  lastTurn = Promise.resolve()
})

// When the page is left, changes that wait for their turn would never be sent, so all of them go together.
addEventListener('pagehide', () => {
  const together = unheardSettings()
  if (Object.keys(together).length === 0) return
  api.patch(PATH, together, { keepalive: true }).catch(() => {})
})

/**
 * Resolves when all earlier changes have been answered, with the function that lets the next one go. Two changes of one
 * setting have to reach the server in order, which parallel requests do not guarantee.
 */
async function nextTurn(): Promise<() => void> {
  const before = lastTurn
  let end = () => {}
  lastTurn = new Promise((resolve) => {
    end = resolve
  })
  await before
  return end
}

/** Returns the function that saves settings and reports the result. `toast: false` shows no notice of a success. */
export function useSaveSettings() {
  const { toast } = useToast()
  return useCallback(
    async (change: SettingsChange, { toast: tells = true } = {}): Promise<UserSettings | null> => {
      const saved = await saveUserSettings(change, (error) => {
        const title = i18n.t('settings:saveFailed')
        toast({ tone: 'error', title, sub: apiErrorText(error), id: 'user-settings-error' })
      })
      if (saved && tells) toast({ tone: 'success', title: i18n.t('settings:saved'), id: 'user-settings-saved' })
      return saved
    },
    [toast],
  )
}
