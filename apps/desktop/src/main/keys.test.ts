/*
 * Checks both forms that a key binding can take: the text of a system shortcut, and a rule that is
 * compared with the events of the native hook. The last tests send bindings through
 * `planShortcuts`, which chooses between the two. The platform and the presence of the hook are
 * plain arguments, so the cases for every system run on any machine and no hook is loaded.
 */
import type { ShortcutBindings } from '@kelva/shared/desktopBridge'
import { expect, test } from 'vitest'
import {
  comboId,
  HOOK_KEYCODES,
  hookMatchesDown,
  hookMatchesUp,
  planShortcuts,
  toAccelerator,
  toHookSpec,
} from './keys'

/**
 * Actions that a test does not name are null. They count as unset and so can never be duplicates
 * of each other.
 */
const bind = (bindings: Partial<ShortcutBindings>): ShortcutBindings => ({
  pushToTalk: null,
  toggleMute: null,
  toggleDeafen: null,
  toggleOverlay: null,
  ...bindings,
})

// Modifiers come out in a fixed order, however they were pressed: Shift, O, Ctrl gives
// Control+Shift+O. The null cases are a function key past F24, a mouse button, no main key, and
// two main keys.
test.each<[string[], NodeJS.Platform, string | null]>([
  [['Shift', 'O', 'Ctrl'], 'win32', 'Control+Shift+O'],
  [['Meta', 'Num+'], 'darwin', 'Command+numadd'],
  [['Meta', 'Num7'], 'linux', 'Super+num7'],
  [['Alt', '↑'], 'linux', 'Alt+Up'],
  [['F24'], 'win32', 'F24'],
  [['\\'], 'win32', '\\'],
  [['F25'], 'win32', null],
  [['Mouse4'], 'win32', null],
  [['Ctrl'], 'win32', null],
  [['Ctrl', 'A', 'B'], 'win32', null],
])('%j on %s is %s', (keys, platform, accelerator) => expect(toAccelerator(keys, platform)).toBe(accelerator))

// The samples lie mostly at the ends of the rows, where a missing or additional key would shift
// the codes: the row that begins with the backslash at 43 puts Z at 44 and the slash at 53.
test('the hook knows every key by the code of a PC keyboard', () => {
  const codes = {
    ...{ Esc: 1, 1: 2, 0: 11, Q: 16, '[': 26, A: 30, '`': 41, '\\': 43, Z: 44, '/': 53, 'Num*': 55, Space: 57 },
    ...{ F1: 59, F10: 68, Num7: 71, 'Num-': 74, 'Num+': 78, Num0: 82, 'Num.': 83, F11: 87, F13: 91, F16: 99, F24: 107 },
    ...{ 'Num/': 3637, Home: 3655, Delete: 3667, '↑': 57416, '↓': 57424 },
  }
  expect(Object.fromEntries(Object.keys(codes).map((key) => [key, HOOK_KEYCODES.get(key)]))).toEqual(codes)
  // The map has 101 keys, so two that shared a code would make this number smaller.
  expect(new Set(HOOK_KEYCODES.values()).size).toBe(101)
})

test('a held combination needs its modifiers to begin, and only its key to end', () => {
  const spec = toHookSpec(['Ctrl', 'Shift', 'V'])!
  // 47 is the code of V, and 46, used below, that of C.
  const none = { keycode: 47, ctrlKey: false, shiftKey: false, altKey: false, metaKey: false }
  expect(hookMatchesDown(spec, { ...none, ctrlKey: true })).toBe(false)
  expect(hookMatchesDown(spec, { ...none, ctrlKey: true, shiftKey: true, altKey: true })).toBe(true)
  expect(hookMatchesUp(spec, none)).toBe(true)
  expect(hookMatchesUp(spec, { ...none, keycode: 46 })).toBe(false)
  const button = toHookSpec(['Mouse4'])!
  expect(hookMatchesDown(button, { ...none, keycode: undefined, button: 4 })).toBe(true)
  // A key event has no button, and a mouse event no key.
  expect(hookMatchesDown(button, none)).toBe(false)
  // The button has the number of V's code on purpose: a rule for a key must not look at buttons at
  // all.
  expect(hookMatchesUp(spec, { ...none, keycode: undefined, button: 47 })).toBe(false)
})

// A mouse button has no shortcut text and so works only with the hook. F13 works both ways: held
// with the hook, switched by presses without it. Ctrl alone has no main key, so the hook cannot
// help it either.
test.each([
  [['Mouse4'], true, { status: 'ok', mode: 'hold', accelerator: null }],
  [['Mouse4'], false, { status: 'invalid', mode: 'none', accelerator: null }],
  [['F13'], true, { status: 'ok', mode: 'hold', accelerator: null }],
  [['F13'], false, { status: 'ok', mode: 'toggle', accelerator: 'F13' }],
  [['Ctrl'], true, { status: 'invalid', mode: 'none', accelerator: null }],
  [null, true, { status: 'unset', mode: 'none', accelerator: null }],
])('talking with %j, hook there: %s', (pushToTalk, hookAvailable, plan) =>
  expect(planShortcuts(bind({ pushToTalk }), 'linux', hookAvailable).pushToTalk).toMatchObject(plan),
)

test('two actions with the same combination get neither', () => {
  expect(comboId(['M', 'Ctrl'])).toBe(comboId(['Ctrl', 'M']))
  const plan = planShortcuts(
    bind({ pushToTalk: ['Ctrl', 'M'], toggleMute: ['M', 'Ctrl'], toggleDeafen: ['M'] }),
    'linux',
    true,
  )
  // The hook does not rescue a duplicate, though it is available here. M alone is another
  // combination than Ctrl+M and keeps its shortcut.
  expect(plan).toMatchObject({
    pushToTalk: { status: 'duplicate', mode: 'none', accelerator: null, hook: null },
    toggleMute: { status: 'duplicate', accelerator: null },
    toggleDeafen: { status: 'ok', accelerator: 'M' },
  })
})
