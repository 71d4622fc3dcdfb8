import { useQuery } from '@tanstack/react-query'
import type { MaybeHeld } from '../../../core/domain/staff/governance'
import type { SettingKey, SettingValues, StaffSetting, StaffSettingsAnswer } from '../../../core/domain/staff/settings'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

export const settingsQuery = {
  queryKey: staffQueryKeys.settings,
  queryFn: ({ signal }: { signal?: AbortSignal }) => api.get<StaffSettingsAnswer>('/staff/settings', { signal }),
}

export const useStaffSettings = () => useQuery(settingsQuery)

/** The setting as it is stored; undefined while nobody has saved it. */
export const storedSetting = <Key extends SettingKey>(answer: StaffSettingsAnswer | undefined, key: Key) =>
  answer?.settings.find((setting) => setting.key === key) as StaffSetting<Key> | undefined

export const saveSetting = <Key extends SettingKey>(key: Key, value: SettingValues[Key]) =>
  api.put<MaybeHeld>(path`/staff/settings/${key}`, { value })
