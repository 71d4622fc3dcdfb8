import type { VoicePrefs } from '@kelva/contract/userSettings'
import { SelectField } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { resolveDeviceId } from '../../../core/voice/devices'
import { chooseDevice, deviceName, savedDeviceId } from '../deviceChoice'

/** Entries by which browsers list the system's default device a second time. */
const SYSTEM_CHOICES = ['default', 'communications']

interface DeviceSelectProps {
  kind: MediaDeviceKind
  label: string
  voice: VoicePrefs
  devices: readonly MediaDeviceInfo[]
  help?: string
  disabled?: boolean
}

/** One of the available devices, or the system's default. */
export function DeviceSelect({ kind, label, voice, devices, help, disabled }: DeviceSelectProps) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  const listed = devices.filter(({ deviceId }) => !SYSTEM_CHOICES.includes(deviceId))
  const find = (id: string) => listed.find(({ deviceId }) => deviceId === id)
  const shown = resolveDeviceId(kind, savedDeviceId(voice, kind), devices) ?? ''
  return (
    <SelectField
      label={label}
      help={help}
      disabled={disabled}
      value={shown}
      onChange={({ target }) => void save({ voice: chooseDevice(kind, find(target.value) ?? null) })}
    >
      <option value="">{t('settings.systemDefault')}</option>
      {listed.map((device, index) => (
        <option key={device.deviceId} value={device.deviceId}>
          {deviceName(t, device, index)}
        </option>
      ))}
      {shown && !find(shown) && <option value={shown}>{t('settings.savedDevice')}</option>}
    </SelectField>
  )
}
