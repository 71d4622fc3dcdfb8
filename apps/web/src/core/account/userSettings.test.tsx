import { mergeSettingsPatch, type UserSettings, type UserSettingsPatch } from '@kelva/contract/userSettings'
import { ToastProvider } from '@kelva/ui'
import { act, renderHook, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../gateway/gateway'
import { settingsOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { queryClient } from '../server/queryClient'
import { ensureNamespaces, i18nReady } from '../texts/i18n'
import { currentUserSettings, saveUserSettings, useSaveSettings } from './userSettings'

const record: UserSettings = {
  ...settingsOf(),
  keybinds: [{ action: 'toggleMute', keys: ['Ctrl', 'M'], global: false }],
}

beforeEach(async () => {
  await i18nReady
  await ensureNamespaces(['settings'])
  queryClient.clear()
  useGatewayStore.setState({ settings: record })
})

test('a patch changes single fields of a group and replaces everything else whole', () => {
  const patch = {
    theme: undefined,
    desktop: { closeToTray: false },
    notifications: { sounds: { volume: 20 } },
    keybinds: [],
  } as never
  expect(mergeSettingsPatch(record, patch)).toEqual({
    ...record,
    desktop: { ...record.desktop, closeToTray: false },
    notifications: { ...record.notifications, sounds: { volume: 20 } },
    keybinds: [],
  })
})

test.each([
  ['the server’s record', () => Response.json({ ...record, theme: 'light' }), 'light'],
  ['the record from before, when nothing can be read', () => Response.error(), 'midnight'],
])('a refused change is reported and replaced by %s', async (_, read, theme) => {
  const shown: unknown[] = []
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (_address, init) => {
    shown.push(currentUserSettings()?.theme)
    if (init?.method === 'PATCH') return Response.json({ code: 'INTERNAL', message: 'Olmadı.' }, { status: 500 })
    const answer = read()
    if (answer.type === 'error') throw new TypeError('no connection')
    return answer
  })
  const { result } = renderHook(useSaveSettings, { wrapper: ToastProvider })
  const saved = await act(() => result.current({ theme: 'dusk' }))
  expect(saved).toBeNull()
  expect(shown[0]).toBe('dusk')
  expect(currentUserSettings()?.theme).toBe(theme)
  expect(screen.getByRole('alert').textContent).toContain('Ayar kaydedilemedi.')
})

/**
 * A server that handles parallel requests in any order and reports each change by an event. Its answers and events wait
 * until the test delivers them, each kind separately.
 */
function slowServer(random: () => number, { refuses = 0 } = {}) {
  let kept = structuredClone(record)
  const requests: (() => void)[] = []
  const answers: (() => void)[] = []
  const events: UserSettings[] = []
  const change = (patch: UserSettingsPatch) => {
    kept = mergeSettingsPatch(kept, structuredClone(patch))
    events.push(structuredClone(kept))
  }
  vi.spyOn(globalThis, 'fetch').mockImplementation(
    (_, init) =>
      new Promise((resolve, reject) => {
        requests.push(() => {
          const isRefused = random() < refuses
          if (init?.method === 'PATCH' && !isRefused) change(JSON.parse(String(init.body)))
          const body = structuredClone(kept)
          const isLost = random() < refuses
          answers.push(() => {
            if (isLost) reject(new TypeError('no connection'))
            else resolve(Response.json(isRefused ? { code: 'INTERNAL' } : body, { status: isRefused ? 500 : 200 }))
          })
        })
      }),
  )
  const settle = () => new Promise((resolve) => setImmediate(resolve))
  const steps = {
    serve: () => requests.splice(Math.floor(random() * requests.length), 1)[0]?.(),
    answer: () => answers.splice(Math.floor(random() * answers.length), 1)[0]?.(),
    tell: () => {
      const event = events.shift()
      if (event) handleDispatch('USER_SETTINGS_UPDATE', event)
    },
  }
  return {
    kept: () => kept,
    /** Another device of the same person. */
    otherDevice: change,
    async step() {
      Object.values(steps)[Math.floor(random() * 3)]?.()
      await settle()
    },
    async finish() {
      while (requests.length + answers.length + events.length > 0) await this.step()
    },
  }
}

function randomFrom(seed: number) {
  let state = seed * 2_654_435_761 + 1
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return state / 2 ** 32
  }
}

const SWITCHES = ['message', 'mention', 'call', 'voice'] as const

test('quick changes never undo each other, in whatever order answers and events arrive', async () => {
  for (let seed = 1; seed <= 60; seed++) {
    const random = randomFrom(seed)
    const server = slowServer(random)
    handleDispatch('USER_SETTINGS_UPDATE', record)
    const wanted = { sounds: { ...record.notifications.sounds }, hardware: true }
    const shown = () => {
      const settings = currentUserSettings()
      return { sounds: settings?.notifications.sounds, hardware: settings?.desktop.hardwareAcceleration }
    }
    for (let round = 0; round < 25; round++) {
      const dice = random()
      const turned = SWITCHES[Math.floor(dice * 12)]
      if (turned) {
        wanted.sounds[turned] = !wanted.sounds[turned]
        void saveUserSettings(({ notifications: { sounds } }) => ({
          notifications: { sounds: { ...sounds, [turned]: !sounds[turned] } },
        }))
      } else if (dice < 0.5) {
        wanted.hardware = !wanted.hardware
        void saveUserSettings({ desktop: { hardwareAcceleration: wanted.hardware } })
      } else if (dice < 0.6) {
        server.otherDevice({ zoom: 80 + round })
      }
      await server.step()
      expect(shown(), `run ${seed}, round ${round}`).toEqual(wanted)
    }
    await server.finish()
    expect(server.kept().notifications.sounds, `run ${seed}`).toEqual(wanted.sounds)
    expect(currentUserSettings(), `run ${seed}`).toEqual(server.kept())
  }
})

test('the page ends with what the server keeps, also after refusals and lost answers', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  for (let seed = 1; seed <= 60; seed++) {
    const random = randomFrom(seed)
    const server = slowServer(random, { refuses: 0.3 })
    handleDispatch('USER_SETTINGS_UPDATE', record)
    for (let round = 0; round < 25; round++) {
      const dice = random()
      const zoom = 80 + Math.floor(random() * 70)
      const theme = zoom % 2 ? 'dusk' : 'light'
      if (dice < 0.3) void saveUserSettings({ zoom })
      else if (dice < 0.5) void saveUserSettings({ theme, desktop: { closeToTray: zoom > 100 } })
      else if (dice < 0.6) server.otherDevice({ zoom, theme })
      await server.step()
    }
    await server.finish()
    // Two devices may have changed the same setting at once; an event that is later than all requests decides.
    vi.setSystemTime(Date.now() + 60_000)
    server.otherDevice({ hour24: false })
    await server.finish()
    expect(currentUserSettings(), `run ${seed}`).toEqual(server.kept())
  }
  vi.useRealTimers()
})

test('what another device changed stays when an older answer comes after its event', async () => {
  let answer = (_: Response) => {}
  vi.spyOn(globalThis, 'fetch').mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const saving = saveUserSettings({ theme: 'dusk' })
  handleDispatch('USER_SETTINGS_UPDATE', { ...record, theme: 'dusk', zoom: 130 })
  answer(Response.json({ ...record, theme: 'dusk' }))
  await saving
  expect(currentUserSettings()).toMatchObject({ theme: 'dusk', zoom: 130 })
})

test('a group that a record leaves out stays as it was', () => {
  const privacy = { ...record.privacy, readReceipts: false }
  handleDispatch('USER_SETTINGS_UPDATE', { ...record, privacy })
  handleDispatch('USER_SETTINGS_UPDATE', { ...record, theme: 'dusk', privacy: undefined as never })
  expect(currentUserSettings()).toMatchObject({ theme: 'dusk', privacy })
})

test('when the page is left, changes that the server may not have are sent together', async () => {
  const fetching = vi.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(() => {}))
  void saveUserSettings({ theme: 'dusk', desktop: { closeToTray: false } })
  void saveUserSettings({ zoom: 110, desktop: { gameDetection: false } })
  void saveUserSettings({ theme: 'light' })
  await vi.waitFor(() => expect(fetching).toHaveBeenCalledTimes(1))
  // The first has arrived, and another tab has changed one of its settings since.
  handleDispatch('USER_SETTINGS_UPDATE', {
    ...record,
    theme: 'dusk',
    desktop: { ...record.desktop, closeToTray: false },
  })
  handleDispatch('USER_SETTINGS_UPDATE', { ...record, theme: 'dusk' })
  dispatchEvent(new Event('pagehide'))
  const { keepalive, body } = fetching.mock.lastCall![1]!
  expect(keepalive).toBe(true)
  expect(JSON.parse(String(body))).toEqual({
    theme: 'light',
    zoom: 110,
    desktop: { gameDetection: false },
  })
})
