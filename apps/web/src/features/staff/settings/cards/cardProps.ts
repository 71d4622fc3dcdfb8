import type { SettingKey, StaffSetting } from '@kelva/contract/staff/settings'

export interface SettingCardOf<Key extends SettingKey> {
  /** Absent if it was never saved. */
  setting: StaffSetting<Key> | undefined
  canEdit: boolean
}
