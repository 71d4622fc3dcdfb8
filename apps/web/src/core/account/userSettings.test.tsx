import { ToastProvider } from '@kelva/ui'
import { act, renderHook, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { settingsOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { queryClient } from '../server/queryClient'
import { ensureNamespaces, i18nReady } from '../texts/i18n'
import type { UserSettings } from './settings'
import { currentUserSettings, mergeSettingsPatch, useSaveSettings } from './userSettings'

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
])('a refused change is told and gives way to %s', async (_, read, theme) => {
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
