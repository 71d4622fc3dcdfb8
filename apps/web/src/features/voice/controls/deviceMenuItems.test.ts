/*
 * Checks which entry of the device menu is marked and what choosing one saves. The real modules
 * for preferences and devices take part, and just the request to the server is replaced.
 */
import { DEFAULT_VOICE_PREFS } from '@kelva/contract/userSettings'
import { beforeEach, expect, test, vi } from 'vitest'
import { useGatewayStore } from '../../../core/realtime/store'
import { api } from '../../../core/server/api'
import { currentVoicePrefs } from '../../../core/voice/prefs'
import { deviceMenuItems } from './deviceMenuItems'

const t = ((key: string, values?: { n: number }) => (values ? `${key} ${values.n}` : key)) as never
const device = (deviceId: string, label = '') => ({ deviceId, label, kind: 'audioinput' }) as MediaDeviceInfo
const headset = device('b', 'Kulaklık')
const menu = (devices: MediaDeviceInfo[], inputDeviceId: string | null = null) =>
  deviceMenuItems(t, { ...DEFAULT_VOICE_PREFS, inputDeviceId }, 'audioinput', devices)
const checked = (...args: Parameters<typeof menu>) =>
  menu(...args).flatMap((item) => (item.checked ? [item.label] : []))

// A choice made in one test would otherwise affect the next, through the settings or the
// remembered name.
beforeEach(() => {
  localStorage.clear()
  vi.spyOn(api, 'patch').mockResolvedValue(undefined)
  useGatewayStore.setState({ settings: { voice: DEFAULT_VOICE_PREFS } as never })
})

test('the device in use is marked, also under a new identifier', () => {
  const system = device('default', 'Default - Dahili')
  expect(checked([headset, system])).toEqual(['Dahili'])
  expect(checked([device('a'), headset])).toEqual(['devices.micN 1'])
  // A saved device that is missing leaves nothing marked; the mark does not move to the first
  // entry.
  expect(checked([device('a'), headset], 'gone')).toEqual([])
  // Choosing the headset remembers its name. The saved "b" is then absent from the next list, but
  // the device "new" has that name and is marked.
  menu([headset])[0]?.onSelect?.()
  expect(checked([device('a'), device('new', 'Kulaklık')], 'b')).toEqual(['Kulaklık'])
  expect(menu([])).toEqual([{ id: 'none', label: 'devices.none', disabled: true }])
})

test('choosing the system’s default device removes the chosen one and its name', () => {
  const [chosen, system] = menu([headset, device('default', 'Default - Dahili')])
  chosen?.onSelect?.()
  expect(currentVoicePrefs().inputDeviceId).toBe('b')
  system?.onSelect?.()
  expect(currentVoicePrefs().inputDeviceId).toBeNull()
  // The name was forgotten along with the choice, so "b" no longer leads to the renamed headset.
  expect(checked([device('a'), device('new', 'Kulaklık')], 'b')).toEqual([])
})
