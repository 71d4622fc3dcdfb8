/*
 * Feeds the payload checks with wrong types, unknown values and lengths at their limits. Each test
 * compares the whole result or its bounds, so it shows which fields are dropped, which get a
 * default and which make the entire payload count as null.
 */
import { expect, test } from 'vitest'
import {
  badgeOf,
  bindingsOf,
  deviceTokenOf,
  notificationOf,
  refreshTokenOf,
  selectionOf,
  trayStateOf,
} from './payloads'

test('a notification needs a name and a title, and answers go only to a real conversation', () => {
  expect(notificationOf({ id: 1, title: 'Ada' })).toBeNull()
  expect(notificationOf(null)).toBeNull()
  const shown = { id: 'n1', title: 'Ada', icon: null, silent: false }
  // `12a` is not all digits, so `replyTo` is left out, as is the numeric body; an icon that is no
  // text becomes null instead.
  expect(notificationOf({ id: 'n1', title: 'Ada', replyTo: '12a', body: 7, icon: {} })).toEqual(shown)
  expect(notificationOf({ ...shown, replyTo: '12', tag: 'x'.repeat(99) })).toEqual({
    ...shown,
    replyTo: '12',
    tag: 'x'.repeat(64),
  })
})

test('the tray takes the page’s language and a known status, never its count', () => {
  // `busy` and `de` are unknown and fall back to `online` and `tr`. The page's 99 is ignored in
  // favour of the 3 passed by the host.
  const state = trayStateOf({ status: 'busy', locale: 'de', unread: 99, notificationsMutedUntil: 'x', micOff: 1 }, 3)
  expect(state).toEqual({
    signedIn: false,
    status: 'online',
    micOff: true,
    deafened: false,
    notificationsMutedUntil: null,
    locale: 'tr',
    unread: 3,
  })
})

test('a shortcut has one to four keys with names', () => {
  const bindings = bindingsOf({
    pushToTalk: ['Ctrl', 'Shift', 'K'],
    toggleMute: ['1', '2', '3', '4', '5'],
    toggleDeafen: ['x'.repeat(25)],
  })
  expect(bindings).toEqual({
    pushToTalk: ['Ctrl', 'Shift', 'K'],
    toggleMute: null,
    toggleDeafen: null,
    toggleOverlay: null,
  })
})

test('only screens and windows are captured', () => {
  expect(selectionOf({ sourceId: 'screen:0:0', audio: 1 })).toEqual({ sourceId: 'screen:0:0', audio: true })
  // In turn: nothing after the colon, an unknown kind, a slash, and no text at all.
  for (const sourceId of ['screen:', 'web:1:2', 'window:1/2', null]) expect(selectionOf({ sourceId })).toBeNull()
})

test('counts, pictures and tokens have their bounds', () => {
  // The picture's limit is exclusive, so exactly 200,000 characters are refused, while the token
  // limits below still accept their own length.
  expect(badgeOf({ count: '7', overlay: 'x'.repeat(200_000) })).toEqual({ count: 7, overlay: null })
  expect(badgeOf({ count: 'many' }).count).toBe(0)
  expect(refreshTokenOf('x'.repeat(4095))).toHaveLength(4095)
  expect(refreshTokenOf('x'.repeat(4096))).toBeNull()
  expect(deviceTokenOf('x'.repeat(128))).toHaveLength(128)
  expect(deviceTokenOf('x'.repeat(129))).toBeNull()
})
