import { expect, test, vi } from 'vitest'
import { settingsOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { api } from '../server/api'
import {
  isTypingKeyBinding,
  keybindComboText,
  keybindFromEvent,
  keybindMatchesEvent,
  keyLabel,
  keyNameFromCode,
  matchesPushToTalk,
  mouseButtonKey,
  normalizeKeybind,
  setPushToTalkKeys,
  shortcutForKeys,
  validateKeybind,
} from './keybinds'

const press = (code: string, modifiers: KeyboardEventInit = {}) => new KeyboardEvent('keydown', { code, ...modifiers })

test('key codes become tokens', () => {
  const codes = ['KeyK', 'Digit5', 'Numpad5', 'NumpadMultiply', 'F24', 'Escape', 'Backslash', 'ArrowUp', 'Tab']
  expect(codes.map(keyNameFromCode)).toEqual(['K', '5', 'Num5', 'Num*', 'F24', 'Esc', '\\', '↑', 'Tab'])
  expect(['ControlLeft', 'NumpadEnter', 'MediaPlay', 'constructor'].map(keyNameFromCode)).toEqual([
    null,
    null,
    null,
    null,
  ])
})

test('a key press matches its exact combination, in whatever order that was saved', () => {
  const event = press('KeyK', { ctrlKey: true, shiftKey: true })
  expect(keybindFromEvent(event)).toEqual(['Ctrl', 'Shift', 'K'])
  expect(keybindMatchesEvent(event, ['Shift', 'Ctrl', 'K'])).toBe(true)
  expect(keybindMatchesEvent(event, ['Ctrl', 'K'])).toBe(false)
  // Browsers send such events while they fill in a form.
  expect(keybindFromEvent(new Event('keydown') as KeyboardEvent)).toBeNull()
})

test.each([
  ['a letter gains the primary modifier', ['K'], 'search', ['Ctrl', 'K'], null],
  ['so does Shift with a letter', ['Shift', 'K'], 'search', ['Ctrl', 'Shift', 'K'], null],
  ['which may make it a combination for editing', ['C'], 'search', ['Ctrl', 'C'], 'RESERVED'],
  ['a function key stands alone', ['F9'], 'search', ['F9'], null],
  ['push-to-talk takes a plain letter', ['V'], 'pushToTalk', ['V'], null],
  ['and a mouse button', ['Mouse4'], 'pushToTalk', ['Mouse4'], null],
  ['but not Enter', ['Enter'], 'pushToTalk', ['Enter'], 'RESERVED'],
  ['another binding has it already', ['Shift', 'Ctrl', 'J'], 'search', ['Shift', 'Ctrl', 'J'], 'DUPLICATE'],
])('%s', (_, recorded, action, saved, problem) => {
  expect(normalizeKeybind(recorded, action)).toEqual(saved)
  expect(validateKeybind(saved, [{ keys: ['Ctrl', 'Shift', 'J'] }], action)).toBe(problem)
})

test('a combination that was never normalised is refused, since it needs a modifier', () => {
  expect(validateKeybind(['Shift', 'K'], [], 'search')).toBe('NEEDS_MODIFIER')
})

test('push-to-talk tolerates further modifiers and knows the keys that type', () => {
  expect(matchesPushToTalk(['V'], press('KeyV', { ctrlKey: true }))).toBe(true)
  expect(matchesPushToTalk(['Ctrl', 'V'], press('KeyV'))).toBe(false)
  expect(matchesPushToTalk([], press('KeyV'))).toBe(false)
  const bindings = [['V'], ['Num5'], ['Num*'], ['↑'], ['Space'], ['F5'], ['Ctrl', 'V']]
  expect(bindings.map(isTypingKeyBinding)).toEqual([true, true, true, true, true, false, false])
  expect([0, 1, 2, 3, 4].map(mouseButtonKey)).toEqual([null, null, null, 'Mouse4', 'Mouse5'])
})

test('shown names and overridden shortcuts', () => {
  expect(['Num5', 'Num*', 'Meta', 'K'].map(keyLabel)).toEqual(['Num5', 'Num *', 'Win', 'K'])
  expect(shortcutForKeys(['Shift', 'Ctrl', 'M'])).toBe('mute')
  expect(shortcutForKeys(['Ctrl', 'J'])).toBeNull()
  expect(keybindComboText(['Shift', 'K', 'Ctrl'])).toBe('Ctrl+Shift+K')
})

test('a new push-to-talk key replaces the old ones and keeps other bindings', async () => {
  const mute = { action: 'toggleMute', keys: ['F8'], global: false }
  const old = { action: 'pushToTalk', keys: ['V'], global: true }
  const settings = settingsOf({ keybinds: [old, mute, old] })
  useGatewayStore.setState({ settings })
  const patch = vi
    .spyOn(api, 'patch')
    .mockImplementation(async (_, body) => ({ ...settings, ...(body as object) }) as never)
  await setPushToTalkKeys(['Mouse4'])
  const keybinds = [mute, { action: 'pushToTalk', keys: ['Mouse4'], global: false }]
  expect(patch).toHaveBeenCalledWith('/users/@me/settings', { keybinds })
  expect(useGatewayStore.getState().settings?.keybinds).toEqual(keybinds)
})
