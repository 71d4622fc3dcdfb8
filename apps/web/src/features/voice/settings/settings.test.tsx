/*
 * Runs the whole voice settings page against a fake server and fake media devices. Before each
 * test the API's get and patch are replaced by versions that work on one in-memory settings
 * object, and device requests are held back until a test answers them. Tests call open to seed the
 * settings and mount the page, then act through visible Turkish texts and check the page, the
 * patches sent or the state of the stores.
 */
import { mergeSettingsPatch, type UserSettings, type UserSettingsPatch } from '@kelva/contract/userSettings'
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { ME, readyOf, settingsOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces, setLanguage } from '../../../core/texts/i18n'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { patchVoiceSession } from '../../../core/voice/session'
import { openApp } from '../../../shell/testApp'
import { VoiceSettingsSection } from './VoiceSettingsSection'

let server: UserSettings
let isRefusing: boolean
/**
 * Holds accepted patches only: a refused one throws before it is recorded.
 */
let sent: UserSettingsPatch[]

/** The pending requests for a device; each waits until the test answers it. */
let grants: ((stream: MediaStream) => void)[]

const device = (kind: MediaDeviceKind, deviceId: string, label: string) => ({ kind, deviceId, label })

beforeEach(async () => {
  localStorage.clear()
  await ensureNamespaces(['settings', 'voice'])
  server = settingsOf()
  isRefusing = false
  sent = []
  grants = []
  vi.spyOn(api, 'get').mockImplementation(async () => server)
  // Merges like a real server and returns the full settings, so later reads see earlier changes.
  vi.spyOn(api, 'patch').mockImplementation(async (_, patch) => {
    if (isRefusing) throw new ApiError(500, 'X', 'Olmadı')
    sent.push(patch as UserSettingsPatch)
    server = mergeSettingsPatch(server, patch as UserSettingsPatch)
    return server
  })
  // A real EventTarget, as in browsers, so that adding a listener for device changes does not
  // throw.
  const mediaDevices = Object.assign(new EventTarget(), {
    // Stays pending until a test calls the stored resolver, which lets a test turn things off
    // before permission is given.
    getUserMedia: () => new Promise<MediaStream>((resolve) => grants.push(resolve)),
    enumerateDevices: async () => [
      device('audioinput', 'default', 'Default - Dahili'),
      device('audioinput', 'a', 'Kulaklık'),
    ],
  })
  // configurable allows the property to be defined again before the next test.
  Object.defineProperty(navigator, 'mediaDevices', { configurable: true, value: mediaDevices })
  // With 'granted' the page would open the microphone by itself and add a request that the tests
  // do not count on.
  vi.spyOn(navigator.permissions, 'query').mockResolvedValue({ state: 'prompt' } as PermissionStatus)
  applySession({ accessToken: 'token', user: ME })
  patchVoiceSession({ grants: null })
})

async function open(voice: Partial<UserSettings['voice']> = {}) {
  // Enhanced suppression is off unless a test asks for it, because `voice` is spread last.
  server = mergeSettingsPatch(server, { voice: { enhancedNoiseSuppression: false, ...voice } })
  // The READY event puts the settings into the store, as on a real connection; the catch-all route
  // below gives tests a page to leave for.
  handleDispatch('READY', readyOf({ settings: server }))
  return openApp([
    { path: '/home', element: <VoiceSettingsSection /> },
    { path: '*', element: null },
  ])
}
/**
 * The async act lets promises started by the click settle before the test goes on.
 */
const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))

test.each([
  ['Kontrol et', 'Testi durdur'],
  ['Kamerayı test et', 'Önizlemeyi kapat'],
])('a device that is allowed only after "%s" was turned off or the page left is closed', async (start, stop) => {
  const app = await open()
  await press(start)
  await waitFor(() => expect(grants).toHaveLength(1))
  await press(stop)
  // The second request is abandoned by leaving the page, the first by the stop button, so one run
  // covers both ways.
  await press(start)
  await waitFor(() => expect(grants).toHaveLength(2))
  await app.go('/elsewhere')
  for (const grant of grants) {
    const track = { stop: vi.fn() }
    await act(async () => grant({ getTracks: () => [track], getAudioTracks: () => [track] } as never))
    // Exactly once: zero would leave the device in use, and two would mean that the clean-up ran
    // twice.
    expect(track.stop).toHaveBeenCalledOnce()
  }
})

test.each([
  ['Kontrol et', 'Konuşabilmek için tarayıcının site ayarlarından mikrofon iznini aç.'],
  ['Kamerayı test et', 'Kamera izni verilmedi'],
])('after a refusal "%s" shows the reason and tries again', async (start, reason) => {
  const ask = vi.fn().mockRejectedValue(new DOMException('', 'NotAllowedError'))
  navigator.mediaDevices.getUserMedia = ask
  await open()
  await press(start)
  await screen.findByText(reason)
  // The button is found by its starting name again, which also proves that the refusal switched it
  // back to off.
  await press(start)
  await waitFor(() => expect(ask).toHaveBeenCalledTimes(2))
})

test('volumes are written as the language writes them', async () => {
  // Registered before the language changes, so that Turkish is restored even if the test fails.
  onTestFinished(() => setLanguage('tr'))
  await setLanguage('en')
  await open({ inputVolume: 80, userVolumes: { 9: 65 } })
  await screen.findByText('80%')
  screen.getByText('65%')
})

test('a missing microphone stays chosen, and the system’s default is stored as none', async () => {
  await open({ inputDeviceId: 'gone' })
  const select = await screen.findByRole<HTMLSelectElement>('combobox', { name: 'Giriş cihazı' })
  // The 'default' device is not listed under its own label but covered by the system entry, and
  // the saved id without a device gets an entry at the end.
  await waitFor(() =>
    expect([...select.options].map(({ text }) => text)).toEqual([
      'Sistem varsayılanı',
      'Kulaklık',
      'Kayıtlı cihaz (şu an bulunamadı)',
    ]),
  )
  expect(select.value).toBe('gone')
  await act(async () => fireEvent.change(select, { target: { value: '' } }))
  expect(sent).toEqual([{ voice: { inputDeviceId: null } }])
})

test('what was answered before the first room can be changed here', async () => {
  await open()
  const choice = () => screen.getByRole('radio', { checked: true, name: /Mikrofonum|Yalnızca/ }).textContent
  const choose = (name: string) => act(async () => fireEvent.click(screen.getByRole('radio', { name })))
  await choose('Yalnızca dinle')
  expect([choice(), useVoiceSelfStore.getState().micOff]).toEqual(['Yalnızca dinle', true])
  // A refused permission must leave the earlier choice standing; the next stub grants it and the
  // choice moves.
  navigator.mediaDevices.getUserMedia = vi.fn().mockRejectedValue(new DOMException('', 'NotAllowedError'))
  await choose('Mikrofonum açık')
  expect(choice()).toBe('Yalnızca dinle')
  navigator.mediaDevices.getUserMedia = vi.fn().mockResolvedValue({ getTracks: () => [] })
  await choose('Mikrofonum açık')
  expect([choice(), useVoiceSelfStore.getState().micOff]).toEqual(['Mikrofonum açık', false])
})

test('a push-to-talk key is the next real key, and lasts for this page if it cannot be saved', async () => {
  await open()
  // The room decides, whatever mode is stored.
  act(() => patchVoiceSession({ grants: { voiceActivity: false } as never }))
  screen.getByText('Bir tuş atayana kadar mikrofonun kapalı kalır.')
  isRefusing = true
  await press('Tuş ata')
  // A modifier alone does not end the recording, so the prompt is still there afterwards.
  await act(async () => fireEvent.keyDown(window, { key: 'Shift', code: 'ShiftLeft', shiftKey: true }))
  screen.getByText('Bir tuşa bas…')
  // Browsers count mouse buttons from 0, so button 3 is shown as Mouse4.
  await act(async () => fireEvent.mouseDown(window, { button: 3 }))
  await screen.findByText('Ayar kaydedilemedi.')
  await screen.findByText('Mouse4')
  await press('Değiştir')
  // Escape cancels the recording and must keep the binding, not clear it.
  await act(async () => fireEvent.keyDown(window, { key: 'Escape', code: 'Escape' }))
  screen.getByText('Mouse4')
})
