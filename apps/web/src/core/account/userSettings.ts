/** Reading and writing the signed-in user's settings record. */
import { useToast } from '@kelva/ui'
import { useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useGatewayStore } from '../realtime/store'
import { api } from '../server/api'
import { apiErrorText } from '../server/errorTexts'
import { queryClient } from '../server/queryClient'
import { i18n } from '../texts/i18n'
import { applyUserAppearance } from './appearance'
import { useSessionStore } from './session'
import type { UserSettings, UserSettingsPatch } from './settings'

const FRESH_MS = 60_000
const PATH = '/users/@me/settings'

export const USER_SETTINGS_KEY = ['users', '@me', 'settings'] as const

/** The parts of the record that a patch changes field by field; everything else it replaces whole. */
export const SETTINGS_RECORD_GROUPS = [
  'appearance',
  'accessibility',
  'notifications',
  'privacy',
  'voice',
  'desktop',
  'onboarding',
] as const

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

/** The record with the patch laid over it. */
export function mergeSettingsPatch(base: UserSettings, patch: UserSettingsPatch): UserSettings {
  const merged: Record<string, unknown> = { ...base }
  for (const [field, value] of Object.entries(patch)) {
    if (value === undefined) continue
    const isGroup = (SETTINGS_RECORD_GROUPS as readonly string[]).includes(field)
    const hasFields = typeof value === 'object' && value !== null && !Array.isArray(value)
    merged[field] = isGroup && hasFields ? { ...(merged[field] as object | undefined), ...value } : value
  }
  return merged as unknown as UserSettings
}

/** Makes a full record the one that every screen reads, and the page look like it. */
export function commitUserSettings(record: UserSettings): void {
  useGatewayStore.setState({ settings: record })
  queryClient.setQueryData(USER_SETTINGS_KEY, record)
  applyUserAppearance(record)
}

/**
 * Gives the writer of settings. A change shows at once, and the server's record takes its place; after a failure the
 * writer tells the user, brings the server's record back and resolves with null. `toast: false` keeps success quiet.
 */
export function useSaveSettings() {
  const { toast } = useToast()
  return useCallback(
    async (patch: UserSettingsPatch, { toast: tells = true } = {}): Promise<UserSettings | null> => {
      const owner = useSessionStore.getState().me?.id
      // An answer that comes after a change of account belongs to nobody on this page.
      const commit = (record: UserSettings) => {
        if (useSessionStore.getState().me?.id === owner) commitUserSettings(record)
      }
      const previous = currentUserSettings()
      if (previous) commit(mergeSettingsPatch(previous, patch))
      try {
        const saved = await api.patch<UserSettings>(PATH, patch)
        commit(saved)
        if (tells) toast({ tone: 'success', title: i18n.t('settings:saved'), id: 'user-settings-saved' })
        return saved
      } catch (error) {
        const title = i18n.t('settings:saveFailed')
        toast({ tone: 'error', title, sub: apiErrorText(error), id: 'user-settings-error' })
        const actual = await api.get<UserSettings>(PATH).catch(() => previous)
        if (actual) commit(actual)
        return null
      }
    },
    [toast],
  )
}
