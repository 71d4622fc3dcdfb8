/*
 * Turns a list of devices into menu entries, marks the current one and saves the choice when an
 * entry is selected.
 */
import type { VoicePrefs } from '@kelva/contract/userSettings'
import type { MenuItem } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { resolveDeviceId } from '../../../core/voice/devices'
import { writeVoicePrefs } from '../../../core/voice/prefs'
import { chooseDevice, deviceName, savedDeviceId } from '../deviceChoice'

/** The devices of one kind, the one in use marked. */
export function deviceMenuItems(
  t: TFunction,
  prefs: VoicePrefs,
  kind: MediaDeviceKind,
  devices: readonly MediaDeviceInfo[],
): MenuItem[] {
  if (devices.length === 0) return [{ id: 'none', label: t('devices.none'), disabled: true }]
  const systemDefault = devices.find(({ deviceId }) => deviceId === 'default') ?? devices[0]
  // The system default counts only if nothing is resolved: the entry "default", or the first
  // device where the browser lists none. An identifier that is resolved but not listed marks no
  // entry.
  const current = resolveDeviceId(kind, savedDeviceId(prefs, kind), devices) ?? systemDefault?.deviceId
  return devices.map((device, index) => ({
    id: `dev-${kind}-${device.deviceId}`,
    label: deviceName(t, device, index),
    checked: device.deviceId === current,
    onSelect: () => writeVoicePrefs(chooseDevice(kind, device)),
  }))
}
