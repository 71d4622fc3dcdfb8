import type { SettingKey, StaffSetting } from '@kelva/contract/staff/settings'

export interface SettingCardOf<Key extends SettingKey> {
  /** Absent while nobody has saved it. */
  setting: StaffSetting<Key> | undefined
  canEdit: boolean
}
