import type { MaybeHeld } from '@kelva/contract/staff/governance'
import {
  SETTING_DEFAULTS,
  type SettingKey,
  type SettingValues,
  SHOWCASE_MAX,
  type StaffSetting,
  type StaffSettingsAnswer,
} from '@kelva/contract/staff/settings'
import { useQuery } from '@tanstack/react-query'
import { ApiError, api, path } from '../../../core/server/api'
import { changedToo, overNewest, staffQueryKeys } from '../kit'

const readSettings = (signal?: AbortSignal) => api.get<StaffSettingsAnswer>('/staff/settings', { signal })

export const useStaffSettings = () =>
  useQuery({ queryKey: staffQueryKeys.settings, queryFn: ({ signal }) => readSettings(signal) })

/** The stored setting; undefined if it was never saved. */
export const storedSetting = <Key extends SettingKey>(answer: StaffSettingsAnswer | undefined, key: Key) =>
  answer?.settings.find((setting) => setting.key === key) as StaffSetting<Key> | undefined

export const valueInForce = <Key extends SettingKey>(
  stored: StaffSetting<Key> | undefined,
  key: Key,
): SettingValues[Key] => stored?.value ?? SETTING_DEFAULTS[key]

/** The texts of these settings are visible to users only while the setting is in effect. */
const IN_EFFECT: { [Key in SettingKey]?: (value: SettingValues[Key]) => boolean } = {
  maintenanceBanner: ({ enabled }) => enabled,
  registration: ({ open }) => !open,
  globalAutomod: ({ enabled }) => enabled,
}

/**
 * Settings are saved as a whole. So the user's changes are applied to the newest value: otherwise a changed number
 * would undo a colleague's switch. If that switch would publish an unfinished text, the user is asked first.
 */
export async function saveSetting<Key extends SettingKey>(
  key: Key,
  changed: SettingValues[Key],
  base: SettingValues[Key],
) {
  const newest = valueInForce(storedSetting(await readSettings(), key), key)
  const { value, isContested } = overNewest(changed, base, newest)
  const isInEffect = IN_EFFECT[key]
  if (isInEffect?.(value) && !isInEffect(changed)) {
    throw new ApiError(409, 'CONFLICT', '', { reason: 'IN_EFFECT_MEANWHILE' })
  }
  if (isContested) throw changedToo()
  if ('communityIds' in value && value.communityIds.length > SHOWCASE_MAX) {
    throw new ApiError(409, 'CONFLICT', '', { reason: 'NO_ROOM_LEFT' })
  }
  return api.put<MaybeHeld>(path`/staff/settings/${key}`, { value })
}
