/*
 * Checks the rules behind the voice panel as plain functions, without opening a window. Raw values
 * go through the sanitizer and the tests compare what survives; saved places are tried against two
 * fixed screens; the choice to show is tried with one circumstance changed at a time. The last
 * test covers which people the panel's page lists when there are too many.
 */
import type { OverlayPerson } from '@kelva/shared/desktopBridge'
import { DEFAULT_DESKTOP_PREFS } from '@kelva/shared/desktopBridge'
import { expect, test } from 'vitest'
import { pickOverlayPeople } from '../pages/overlayPeople'
import { clampOverlayHeight, overlayPosition, sanitizeOverlayState, shouldShowOverlay } from './overlayState'

/**
 * Goes through the public sanitizer, so a person is tested together with the room's own checks.
 * `rest` comes last and can replace the channel or the people.
 */
const room = (people: unknown[], rest: object = {}) => sanitizeOverlayState({ channel: 'Mola', people, ...rest })
const person = (fields: object) => room([{ id: '1', ...fields }])?.people[0]

test('an invalid room counts as none, and invalid values in a room are repaired', () => {
  // In turn: not an object, a text, an array, a record without a channel, and a record whose
  // people are no array.
  for (const odd of [null, 'Mola', [], { people: [] }, { channel: 'Mola', people: {} }]) {
    expect(sanitizeOverlayState(odd)).toBeNull()
  }
  // An entry without a text id is dropped, so only the last of four remains. `speaking: 1` becomes
  // false because flags count only when strictly true. An empty label is kept, while a missing one
  // falls back to its own key.
  expect(room([null, {}, { id: 7 }, { id: '1', speaking: 1, muted: true }], { labels: { hide: '' } })).toMatchObject({
    channel: 'Mola',
    place: null,
    people: [{ id: '1', name: '?', initials: '?', speaking: false, muted: true }],
    labels: { mute: 'mute', hide: '' },
  })
  // The list is cut to 99 entries before invalid ones are dropped. The null at index 0 uses up one
  // of those places, which leaves 98.
  const crowd = Array.from({ length: 150 }, (_, k) => (k === 0 ? null : { id: String(k) }))
  expect(room(crowd)?.people).toHaveLength(98)
})

// A picture must be an http or https address of at most 2048 characters and comes back in its
// encoded form. A colour may hold no semicolon, colon or quote, since these could end the style it
// is put into.
test.each([
  ['a web picture', 'avatar', 'https://cdn.example/a b.png', 'https://cdn.example/a%20b.png'],
  ['a file', 'avatar', 'file:///etc/passwd', null],
  ['a picture in the address', 'avatar', 'data:image/png;base64,AA', null],
  ['an endless address', 'avatar', `https://cdn.example/${'a'.repeat(2048)}`, null],
  ['an angle', 'color', '-110deg', '-110deg'],
  ['a second style', 'color', 'red; background: url(x)', null],
  ['a quote', 'color', '"45deg"', null],
])('%s as %s', (_, field, given, kept) => {
  expect(person({ [field]: given })?.[field as 'avatar' | 'color']).toBe(kept)
})

const PRIMARY = { x: 0, y: 0, width: 1920, height: 1040 }
const SECOND = { x: 1920, y: 0, width: 1280, height: 984 }
/**
 * The upper right corner of the first screen: 1920 - 248 (panel width) - 16 (margin) = 1656, and
 * 16 from the top.
 */
const CORNER = { x: 1656, y: 16 }

// The full width must lie within one screen, but only the top 56 pixels of the height. At y 984
// these end at 1040, the lower edge of the first screen; at 985 they end at 1041, and the panel
// returns to the corner.
test.each([
  ['nowhere yet', {}, CORNER],
  ['on the second screen', { x: 2000.4, y: 300 }, { x: 2000, y: 300 }],
  ['on a screen that has gone', { x: 3300, y: 300 }, CORNER],
  ['half over the edge', { x: 3000, y: 300 }, CORNER],
  ['with its head just in sight', { x: 100, y: 984 }, { x: 100, y: 984 }],
  ['with its head out of sight', { x: 100, y: 985 }, CORNER],
])('the panel was %s', (_, saved, place) => {
  expect(overlayPosition(saved, [PRIMARY, SECOND], 300)).toEqual(place)
})

test('without any screen the panel still has a place, and no height is impossible', () => {
  // With no areas a 1280 by 800 screen is assumed: 1280 - 248 - 16 = 1016.
  expect(overlayPosition(null, [], 300)).toEqual({ x: 1016, y: 16 })
  expect([10, 56.4, 600, 'x', Number.NaN].map(clampOverlayHeight)).toEqual([56, 56, 520, 56, 56])
})

/**
 * Visible but not in front, the one state in which `voiceOverlayWhen` decides.
 */
const BACK = { exists: true, visible: true, minimized: false, focused: false }

test.each([
  ['the window is away in the tray', {}, { main: { ...BACK, visible: false } }, true],
  ['the window is minimised', {}, { main: { ...BACK, minimized: true } }, true],
  ['another program is in front', {}, { main: BACK }, false],
  ['another is in front, and that is enough', { voiceOverlayWhen: 'background' } as const, { main: BACK }, true],
  ['one looks at the window', { voiceOverlayWhen: 'background' } as const, { main: { ...BACK, focused: true } }, false],
  ['nobody is in voice', {}, { inVoice: false }, false],
  ['the person hid it', {}, { hidden: true }, false],
  ['the person wants none', { voiceOverlay: false }, {}, false],
])('%s', (_, prefs, situation, shown) => {
  // Starts from a minimised window, for which the panel shows, so a refusal in the last rows comes
  // from the row's own change. A row's `main` replaces the whole record.
  const now = { inVoice: true, hidden: false, main: { ...BACK, minimized: true }, ...situation }
  expect(shouldShowOverlay({ ...DEFAULT_DESKTOP_PREFS, ...prefs }, now)).toBe(shown)
})

test('a full room lists who speaks and oneself before the others, in the order of the room', () => {
  const crowd = (speaking: number[], self = -1) =>
    Array.from({ length: 12 }, (_, k) => ({ id: String(k), speaking: speaking.includes(k), self: self === k }))
  const pick = (people: object[], speakingOnly: boolean) => {
    const { listed, leftOut } = pickOverlayPeople(people as OverlayPerson[], speakingOnly)
    return [listed.map(({ id }) => Number(id)), leftOut]
  }
  // Ten places for twelve people: speakers 1, 9 and 11 and oneself, 10, take four, then 0 to 6
  // fill the other seven less one, so 7 and 8 are left out.
  expect(pick(crowd([1, 9, 11], 10), false)).toEqual([[0, 1, 2, 3, 4, 5, 6, 9, 10, 11], 2])
  expect(pick(crowd([3]), true)).toEqual([[3], 0])
  expect(pick(crowd([]), true)).toEqual([[], 0])
  // Eleven speak and ten fit. Oneself, number 10, is the one left out, and the silent 11 is not
  // counted.
  expect(pick(crowd([0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10], 10), true)).toEqual([[0, 1, 2, 3, 4, 5, 6, 7, 8, 9], 1])
})
