/** What all lists of microphones, speakers and cameras share. */

import type { VoicePrefs } from '@kelva/contract/userSettings'
import type { TFunction } from 'i18next'
import { deviceLabel, rememberDeviceLabel } from '../../core/voice/devices'

const SETTINGS = {
  audioinput: 'inputDeviceId',
  audiooutput: 'outputDeviceId',
  videoinput: 'cameraDeviceId',
} as const satisfies Record<MediaDeviceKind, keyof VoicePrefs>

const UNNAMED = {
  audioinput: 'devices.micN',
  audiooutput: 'devices.speakerN',
  videoinput: 'devices.cameraN',
} as const satisfies Record<MediaDeviceKind, string>

export const savedDeviceId = (prefs: VoicePrefs, kind: MediaDeviceKind): string | null => prefs[SETTINGS[kind]]

/** The device's name, or its number in the list while the browser hides the name. `t` translates `voice` texts. */
export const deviceName = (t: TFunction, device: MediaDeviceInfo, index: number): string =>
  deviceLabel(device, index, (n) => t(UNNAMED[device.kind], { n }))

/** The settings that choose this device; null means the system's default. */
export function chooseDevice(kind: MediaDeviceKind, device: MediaDeviceInfo | null): Partial<VoicePrefs> {
  const chosen = device?.deviceId === 'default' ? null : device
  rememberDeviceLabel(kind, chosen?.label || null)
  return { [SETTINGS[kind]]: chosen?.deviceId ?? null }
}
