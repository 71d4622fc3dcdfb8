/** Key combinations: how a key press becomes a binding, how bindings are compared, checked and shown. */

import type { Keybind, UserSettings } from '@kelva/contract/userSettings'
import { IS_APPLE_PLATFORM } from '@kelva/ui/primaryKey'
import { saveUserSettings } from '../account/userSettings'
import { useGatewayStore } from '../realtime/store'

export const MODIFIER_KEYS = ['Ctrl', 'Meta', 'Alt', 'Shift'] as const

export const PUSH_TO_TALK_ACTION = 'pushToTalk'

export const KEYBIND_ACTIONS = [
  'toggleMute',
  'toggleDeafen',
  'palette',
  'search',
  'inbox',
  'settings',
  'shortcuts',
  PUSH_TO_TALK_ACTION,
  'toggleOverlay',
] as const
export type KeybindAction = (typeof KEYBIND_ACTIONS)[number]

/** Carried out by the desktop host, never by the page's own dispatcher. */
export const GLOBAL_KEYBIND_ACTIONS: readonly KeybindAction[] = [PUSH_TO_TALK_ACTION, 'toggleOverlay']

export const PRIMARY_MODIFIER = IS_APPLE_PLATFORM ? 'Meta' : 'Ctrl'

export const BUILTIN_SHORTCUTS = [
  { id: 'palette', keys: [PRIMARY_MODIFIER, 'K'] },
  { id: 'markRead', keys: ['Esc'] },
  { id: 'markCommunityRead', keys: ['Shift', 'Esc'] },
  { id: 'mute', keys: [PRIMARY_MODIFIER, 'Shift', 'M'] },
  { id: 'deafen', keys: [PRIMARY_MODIFIER, 'Shift', 'D'] },
  { id: 'inbox', keys: [PRIMARY_MODIFIER, 'I'] },
  { id: 'upload', keys: [PRIMARY_MODIFIER, 'Shift', 'U'] },
  { id: 'emoji', keys: [PRIMARY_MODIFIER, 'E'] },
  { id: 'search', keys: [PRIMARY_MODIFIER, 'F'] },
  { id: 'settings', keys: [PRIMARY_MODIFIER, ','] },
  { id: 'newGroup', keys: [PRIMARY_MODIFIER, 'Shift', 'N'] },
  { id: 'help', keys: [PRIMARY_MODIFIER, '/'] },
  { id: 'channelNav', keys: ['Alt', '↑'] },
  { id: 'channelNav', keys: ['Alt', '↓'] },
  { id: 'unreadNav', keys: ['Alt', 'Shift', '↑'] },
  { id: 'unreadNav', keys: ['Alt', 'Shift', '↓'] },
  { id: 'communityNav', keys: [PRIMARY_MODIFIER, 'Alt', '↑'] },
  { id: 'communityNav', keys: [PRIMARY_MODIFIER, 'Alt', '↓'] },
] as const satisfies readonly { id: string; keys: readonly string[] }[]
export type BuiltinShortcut = (typeof BUILTIN_SHORTCUTS)[number]['id']

/** Text editing and moving the focus must keep working. */
const RESERVED_COMBOS: ReadonlySet<string> = new Set([
  ...['C', 'V', 'X', 'A', 'Z', 'Y', 'Shift+Z'].map((key) => `${PRIMARY_MODIFIER}+${key}`),
  'Tab',
  'Shift+Tab',
  'Enter',
  'Esc',
])

export const NUMPAD_KEY_NAMES: Readonly<Record<string, string>> = {
  NumpadAdd: 'Num+',
  NumpadSubtract: 'Num-',
  NumpadMultiply: 'Num*',
  NumpadDivide: 'Num/',
  NumpadDecimal: 'Num.',
}

const NAMED_KEYS: ReadonlyMap<string, string> = new Map([
  ...Object.entries(NUMPAD_KEY_NAMES),
  ['Escape', 'Esc'],
  ['Backquote', '`'],
  ['Minus', '-'],
  ['Equal', '='],
  ['BracketLeft', '['],
  ['BracketRight', ']'],
  ['Backslash', '\\'],
  ['Semicolon', ';'],
  ['Quote', "'"],
  ['Comma', ','],
  ['Period', '.'],
  ['Slash', '/'],
  ['ArrowUp', '↑'],
  ['ArrowDown', '↓'],
  ['ArrowLeft', '←'],
  ['ArrowRight', '→'],
  ...['Space', 'Enter', 'PageUp', 'PageDown', 'Home', 'End', 'Insert', 'Delete', 'Backspace', 'Tab'].map(
    (name) => [name, name] as const,
  ),
])

export type KeybindProblem = 'RESERVED' | 'NEEDS_MODIFIER' | 'DUPLICATE'

/** Set while a recorder listens, so that the key presses it records trigger nothing. */
export const keybindCapture = { active: false }

type KeyPress = Pick<KeyboardEvent, 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>

/** The token of a physical key, whatever the keyboard layout; null for keys that cannot be bound. */
export function keyNameFromCode(code: string): string | null {
  const printable = /^(?:Key([A-Z])|Digit(\d))$/.exec(code)
  if (printable) return printable[1] ?? printable[2] ?? null
  const numpadDigit = /^Numpad(\d)$/.exec(code)
  if (numpadDigit) return `Num${numpadDigit[1]}`
  if (/^F\d{1,2}$/.test(code)) return code
  return NAMED_KEYS.get(code) ?? null
}

function heldModifiers(event: KeyPress): string[] {
  const held = { Ctrl: event.ctrlKey, Meta: event.metaKey, Alt: event.altKey, Shift: event.shiftKey }
  return MODIFIER_KEYS.filter((modifier) => held[modifier])
}

/** The tokens of a key press, or null when its key cannot be bound. */
export function keybindFromEvent(event: KeyPress): string[] | null {
  // Browsers that fill in a form send key events without a code.
  const key = event.code ? keyNameFromCode(event.code) : null
  return key ? [...heldModifiers(event), key] : null
}

export function isKeybindAction(action: string): action is KeybindAction {
  return (KEYBIND_ACTIONS as readonly string[]).includes(action)
}

export function isModifierKey(key: string): boolean {
  return (MODIFIER_KEYS as readonly string[]).includes(key)
}

export function isFunctionOrMouseKey(key: string): boolean {
  return /^(?:F\d{1,2}|Mouse\d)$/.test(key)
}

/** The canonical text of a combination: two bindings are the same exactly when their texts are equal. */
export function keybindComboText(keys: readonly string[]): string {
  return [...MODIFIER_KEYS.filter((key) => keys.includes(key)), ...keys.filter((key) => !isModifierKey(key))].join('+')
}

export function keybindMatchesEvent(event: KeyPress, keys: readonly string[]): boolean {
  const pressed = keybindFromEvent(event)
  return pressed !== null && keybindComboText(pressed) === keybindComboText(keys)
}

function mainKey(keys: readonly string[]): string | null {
  return keys.find((key) => !isModifierKey(key)) ?? null
}

/** Whether the keys could fire while somebody types: no modifier but Shift, and neither F-key nor mouse button. */
function needsModifier(keys: readonly string[]): boolean {
  const key = mainKey(keys)
  return !(key && isFunctionOrMouseKey(key)) && !keys.some((other) => isModifierKey(other) && other !== 'Shift')
}

/** The saved form of a recorded combination: one that would disturb typing gains the primary modifier. */
export function normalizeKeybind(keys: string[], action: string): string[] {
  const key = mainKey(keys)
  if (action === PUSH_TO_TALK_ACTION || !key || !needsModifier(keys)) return keys
  return [...MODIFIER_KEYS.filter((modifier) => modifier === PRIMARY_MODIFIER || keys.includes(modifier)), key]
}

/** Why a combination cannot be used beside the user's other bindings; null when it can. */
export function validateKeybind(
  keys: readonly string[],
  others: readonly Pick<Keybind, 'keys'>[],
  action: string,
): KeybindProblem | null {
  const combo = keybindComboText(keys)
  if (RESERVED_COMBOS.has(combo)) return 'RESERVED'
  if (action !== PUSH_TO_TALK_ACTION && needsModifier(keys)) return 'NEEDS_MODIFIER'
  if (others.some((other) => keybindComboText(other.keys) === combo)) return 'DUPLICATE'
  return null
}

/** The built-in shortcut that these keys override. */
export function shortcutForKeys(keys: readonly string[]): BuiltinShortcut | null {
  const combo = keybindComboText(keys)
  return BUILTIN_SHORTCUTS.find((shortcut) => keybindComboText(shortcut.keys) === combo)?.id ?? null
}

export function keyLabel(key: string): string {
  if (key === 'Meta') return IS_APPLE_PLATFORM ? '⌘' : 'Win'
  if (key === 'Alt') return IS_APPLE_PLATFORM ? '⌥' : 'Alt'
  return key.replace(/^Num(\D)$/, 'Num $1')
}

/** Whether keys write there. In a slider, which keeps the focus after a click, they do not. */
export function isEditableElement(element: unknown): boolean {
  return (
    element instanceof HTMLElement &&
    (element.isContentEditable || element.matches('input:not([type="range"]), textarea, select'))
  )
}

export function isEditableEventTarget(event: Event): boolean {
  return isEditableElement(event.target)
}

// ── Push-to-talk ────────────────────────────────────────────────────────────────────────────────────────────────────

/** The token of a mouse's side button; null for the buttons that everything else needs. */
export function mouseButtonKey(button: number): string | null {
  return button >= 3 ? `Mouse${button + 1}` : null
}

export const pushToTalkKeysFromEvent = keybindFromEvent

export const pushToTalkMainKey = mainKey

/** Further modifiers do not prevent a match: one can talk while holding Shift in a game. */
export function matchesPushToTalk(keys: readonly string[], event: KeyPress): boolean {
  const pressed = keybindFromEvent(event)
  return pressed !== null && mainKey(keys) === mainKey(pressed) && keys.every((key) => pressed.includes(key))
}

/** Whether the binding is a single key that also writes a character, and must rest while the user types. */
export function isTypingKeyBinding(keys: readonly string[]): boolean {
  const [key, ...rest] = keys
  return key !== undefined && rest.length === 0 && /^(?:.|Space|Num[\d+\-*/.])$/u.test(key)
}

/**
 * Whether the browser has nothing to do with the talking key. Left to it, the space bar would also press the button that
 * has the focus, and F5 would load the page again. With a further modifier, though, it is another key, such as Ctrl+R,
 * and in a text it may be needed for writing.
 */
export function isOnlyForTalking(keys: readonly string[], event: KeyboardEvent): boolean {
  const others = heldModifiers(event).filter((key) => key !== 'Shift' && !keys.includes(key))
  return others.length === 0 && !(needsModifier(keys) && isEditableEventTarget(event))
}

export function pushToTalkKeys(settings: UserSettings | null = useGatewayStore.getState().settings): string[] | null {
  const keys = settings?.keybinds.find((keybind) => keybind.action === PUSH_TO_TALK_ACTION)?.keys
  return keys?.length ? keys : null
}

/**
 * Replaces or removes the push-to-talk binding, at once in this page and then on the server. If the server fails, it
 * rejects, but the page keeps the binding, so that the user can still talk in a running call.
 */
export async function setPushToTalkKeys(keys: string[] | null): Promise<void> {
  const binding = keys?.length ? [{ action: PUSH_TO_TALK_ACTION, keys, global: false }] : []
  const change = ({ keybinds }: UserSettings) => ({
    keybinds: [...keybinds.filter((keybind) => keybind.action !== PUSH_TO_TALK_ACTION), ...binding],
  })
  if (!useGatewayStore.getState().settings) return
  let failure: unknown
  const saved = await saveUserSettings(change, (error) => {
    failure = error
  })
  if (saved || !failure) return
  const { settings } = useGatewayStore.getState()
  if (settings) useGatewayStore.setState({ settings: { ...settings, ...change(settings) } })
  throw failure
}
