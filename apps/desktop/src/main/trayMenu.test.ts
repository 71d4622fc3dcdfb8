/*
 * Builds the tray's menu from plain records and compares labels, ticks and ids, so no real tray is
 * needed. The menu helper lays a few changed fields over a signed-in default state at a fixed
 * time; item and labels pick out what a test looks at. The last table goes the other way, from an
 * item's id to the action for the page.
 */
import type { UpdateState } from '@kelva/shared/desktopBridge'
import { expect, test } from 'vitest'
import type { TrayState } from './context'
import { type TrayMenuItem, trayActionFor, trayMenuModel } from './trayMenu'

const STATE: TrayState = {
  signedIn: true,
  status: 'dnd',
  micOff: false,
  deafened: false,
  notificationsMutedUntil: null,
  locale: 'en',
  unread: 0,
}
const IDLE: UpdateState = { phase: 'idle' }
const NOW = 1_000

/**
 * The time formatter only puts the number in angle brackets, so expected labels depend on no time
 * zone.
 */
const menu = (state: Partial<TrayState> = {}, update: UpdateState = IDLE, overlay = { active: false, hidden: false }) =>
  trayMenuModel({ ...STATE, ...state }, update, NOW, (time) => `<${time}>`, overlay)
const item = (items: TrayMenuItem[], id: string) => items.find((one) => one.id === id)
/**
 * Separators have no label and appear as a dash, which makes their places part of the comparison.
 */
const labels = (items: TrayMenuItem[] = []) => items.map(({ label }) => label ?? '—')

test('a signed-out person can open the window, look for updates and quit', () => {
  expect(labels(menu({ signedIn: false }))).toEqual([
    'Open KELVA',
    '—',
    'Not signed in',
    '—',
    'Check for updates',
    '—',
    'Quit',
  ])
})

test('the menu shows the present state', () => {
  const items = menu({ deafened: true }, IDLE, { active: true, hidden: true })
  expect(item(items, 'status')?.label).toBe('Status: Do Not Disturb')
  expect(
    item(items, 'status')
      ?.submenu?.filter(({ checked }) => checked)
      .map(({ id }) => id),
  ).toEqual(['status:dnd'])
  // STATE has micOff false, so being deafened alone ticks both boxes.
  expect([item(items, 'toggleMute')?.checked, item(items, 'toggleDeafen')?.checked]).toEqual([true, true])
  expect(item(items, 'toggleOverlay')?.label).toBe('Show the voice panel')
  expect(item(menu(), 'toggleOverlay')).toBeUndefined()
})

// The end itself is no longer muted, because isMuted asks for until > now: at 1000, a mute until
// 1000 is over and one until 1001 lasts.
test.each([
  ['none', null, []],
  ['one that is over', NOW, []],
  ['one that lasts', NOW + 1, ['Muted · until <1001>', 'Unmute', '—']],
  ['one without end', -1, ['Muted · until you unmute', 'Unmute', '—']],
])('mutes of notifications: %s', (_, notificationsMutedUntil, first) => {
  const options = ['15 minutes', '1 hour', '8 hours', '24 hours', 'Until I turn it back on']
  expect(labels(item(menu({ notificationsMutedUntil }), 'notifications')?.submenu)).toEqual([...first, ...options])
})

test.each<[UpdateState, string, boolean]>([
  [{ phase: 'not-available', checkedAt: 1 }, 'checkUpdates', true],
  [{ phase: 'checking' }, 'checkUpdates', false],
  [{ phase: 'disabled', reason: 'dev' }, 'checkUpdates', false],
  [{ phase: 'disabled', reason: 'store' }, 'checkUpdates', true],
  [{ phase: 'downloaded', version: '2.0.0' }, 'installUpdate', true],
])('with the updater at %j it offers %s, usable: %s', (update, id, usable) => {
  const items = menu({}, update)
  // An item that sets no enabled field counts as usable, as installUpdate does.
  expect(item(items, id)?.enabled ?? true).toBe(usable)
  // The pattern fits both checkUpdates and installUpdate, so this proves that one replaces the
  // other.
  expect(items.filter((one) => /Updates?$/.test(one.id))).toHaveLength(1)
})

test.each([
  ['toggleMute', { type: 'toggleMute' }],
  ['status:invisible', { type: 'status', status: 'invisible' }],
  ['status:offline', null],
  ['mute:0', { type: 'muteNotifications', minutes: 0 }],
  ['mute:480', { type: 'muteNotifications', minutes: 480 }],
  ['mute:forever', { type: 'muteNotifications', minutes: null }],
  ['mute:hint', null],
  ['quit', null],
])('%s means %j to the page', (id, action) => expect(trayActionFor(id)).toEqual(action))
