import { DAY_MS } from '@kelva/contract/durations'
import { beforeEach, expect, test, vi } from 'vitest'
import { userOf } from '../realtime/fixtures'
import { badgeCountText } from './pageIcon'
import {
  formatWindowTitle,
  type NotificationBackend,
  requestNotificationPermission,
  setNotificationBackend,
  showSystemNotification,
  useNotifyPromptStore,
} from './systemNotifications'

const backendWith = (permission: 'default' | 'denied' | 'granted') =>
  ({
    permission: () => permission,
    requestPermission: async () => permission,
    show: vi.fn(),
    setBadge: vi.fn(),
    flash: vi.fn(),
  }) satisfies NotificationBackend

beforeEach(() => localStorage.clear())

test('counts in the title are capped and never broken', () => {
  expect([0, 7, 150].map((count) => formatWindowTitle(count))).toEqual(['KELVA', '(7) KELVA', '(99+) KELVA'])
  expect([3.7, -2].map(badgeCountText)).toEqual(['3', '0'])
})

test('notifications and attention need the permission', () => {
  for (const permission of ['default', 'denied', 'granted'] as const) {
    const backend = backendWith(permission)
    setNotificationBackend(backend)
    showSystemNotification({ title: 'Selam' })
    const times = permission === 'granted' ? 1 : 0
    expect(backend.show).toHaveBeenCalledTimes(times)
    expect(backend.flash).toHaveBeenCalledTimes(times)
  }
})

test('the prompt learns every answer about the permission', async () => {
  setNotificationBackend(backendWith('default'))
  expect(useNotifyPromptStore.getState().permission).toBe('default')
  const backend = backendWith('default')
  setNotificationBackend({ ...backend, requestPermission: async () => 'denied' })
  await requestNotificationPermission()
  expect(useNotifyPromptStore.getState().permission).toBe('denied')
})

test('in a browser a failed request for the permission returns the present one, and a count is drawn once', async () => {
  vi.resetModules()
  const fresh = await import('./systemNotifications')
  vi.stubGlobal('Notification', {
    permission: 'default',
    requestPermission: () => Promise.reject(new Error('no gesture')),
  })
  await expect(fresh.requestNotificationPermission()).resolves.toBe('default')
  fresh.setAppBadge(4.9)
  expect(document.title).toBe('(4) KELVA')
  document.title = 'changed'
  fresh.setAppBadge(4)
  expect(document.title).toBe('changed')
  vi.unstubAllGlobals()
})

test('the next person to sign in finds neither messages nor a count of the last one', async () => {
  vi.resetModules()
  const shown: { close: () => void }[] = []
  class Shown {
    static permission = 'granted'
    close = vi.fn()
    constructor() {
      shown.push(this)
    }
  }
  vi.stubGlobal('Notification', Shown)
  const fresh = await import('./systemNotifications')
  const { applySession, useSessionStore } = await import('../account/session')
  applySession({ accessToken: 'token', user: userOf('1') })
  fresh.showSystemNotification({ title: 'Ece', body: 'Gizli' })
  fresh.setAppBadge(3)
  useSessionStore.getState().clear(false)
  expect(shown[0]?.close).toHaveBeenCalledOnce()
  expect(document.title).toBe('KELVA')
  vi.unstubAllGlobals()
})

test.each([
  [29, true],
  [31, false],
])('a prompt dismissed %i days ago stays away: %s', async (days, dismissed) => {
  localStorage.setItem('kelva.notifyPrompt', String(Date.now() - days * DAY_MS))
  vi.resetModules()
  const fresh = await import('./systemNotifications')
  expect(fresh.useNotifyPromptStore.getState().dismissed).toBe(dismissed)
})
