/*
 * Checks how a raw record is merged into the default preferences and which services a change then
 * concerns. Each row names just the fields expected to differ from the defaults, so a rejected
 * value shows up as an empty set of changes.
 */
import { DEFAULT_DESKTOP_PREFS } from '@kelva/shared/desktopBridge'
import { expect, test } from 'vitest'
import { prefsDiff, sanitizePrefs } from './prefs'

/**
 * The names all differ, so removing duplicates cannot shorten the list before the limit of 50
 * does.
 */
const names = (count: number) => Array.from({ length: count }, (_, index) => `game${index}.exe`)

// Switches take real booleans only, so 'false' changes nothing. Names are trimmed before
// duplicates go, which makes ' Foo.exe ' and 'Foo.exe' one. Opacity is clamped to 40 to 100 and
// then rounded: 25 gives 40, 55.5 gives 56.
test.each([
  ['one choice alone', { closeToTray: false }, { closeToTray: false }],
  ['a text is no switch', { closeToTray: 'false', voiceOverlayOpacity: '80' }, {}],
  ['games: trimmed, each once', { manualGames: [' Foo.exe ', 'Foo.exe', '', 7] }, { manualGames: ['Foo.exe'] }],
  ['games: fifty of them', { manualGames: names(60) }, { manualGames: names(50) }],
  ['games: a long name', { manualGames: ['x'.repeat(150)] }, { manualGames: ['x'.repeat(100)] }],
  ['an unknown channel', { updateChannel: 'nightly' }, {}],
  ['too faint', { voiceOverlayOpacity: 25 }, { voiceOverlayOpacity: 40 }],
  ['halves round up', { voiceOverlayOpacity: 55.5 }, { voiceOverlayOpacity: 56 }],
  ['beyond full', { voiceOverlayOpacity: 100.6 }, { voiceOverlayOpacity: 100 }],
  ['keys that nobody knows', { shell: 'rm' }, {}],
  ['no record at all', 'closeToTray', {}],
])('%s', (_, raw, changes) =>
  expect(sanitizePrefs(raw, DEFAULT_DESKTOP_PREFS)).toEqual({ ...DEFAULT_DESKTOP_PREFS, ...changes }),
)

test('only the services that a change concerns are told of it', () => {
  const change = (changes: object) => prefsDiff(DEFAULT_DESKTOP_PREFS, { ...DEFAULT_DESKTOP_PREFS, ...changes })
  const none = { loginItem: false, updater: false, games: false, restart: false }
  // `closeToTray` belongs to no service, and the games are compared by their contents, so a new
  // empty array is no change.
  expect(change({ closeToTray: false, manualGames: [] })).toEqual(none)
  expect(change({ startMinimized: true })).toEqual({ ...none, loginItem: true })
  expect(change({ autoInstallUpdates: false })).toEqual({ ...none, updater: true })
  expect(change({ manualGames: ['a.exe'] })).toEqual({ ...none, games: true })
  expect(change({ hardwareAcceleration: false })).toEqual({ ...none, restart: true })
})
