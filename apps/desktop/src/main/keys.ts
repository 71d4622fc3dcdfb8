/** The person's key bindings in the system's form: a shortcut's text, or a rule for the hook that sees every key. */
import {
  GLOBAL_SHORTCUTS,
  type GlobalShortcut,
  type ShortcutBindings,
  type ShortcutStatus,
} from '@kelva/shared/desktopBridge'

/** In the order in which texts name them. */
const MODIFIERS = ['Ctrl', 'Meta', 'Alt', 'Shift'] as const
type Modifier = (typeof MODIFIERS)[number]
const isModifier = (key: string): key is Modifier => MODIFIERS.some((modifier) => modifier === key)

const NAMED_ACCELERATOR: ReadonlyMap<string, string> = new Map([
  ['Esc', 'Escape'],
  ['↑', 'Up'],
  ['↓', 'Down'],
  ['←', 'Left'],
  ['→', 'Right'],
  ...['Space', 'Enter', 'Tab', 'Backspace', 'Delete', 'Insert', 'Home', 'End', 'PageUp', 'PageDown'].map(same),
  ...[..."`-=[]\\;',./"].map(same),
  ['Num+', 'numadd'],
  ['Num-', 'numsub'],
  ['Num*', 'nummult'],
  ['Num/', 'numdiv'],
  ['Num.', 'numdec'],
])

function same(key: string): [string, string] {
  return [key, key]
}

/** Codes of consecutive keys, as a keyboard numbers them row by row. */
const row = (first: number, keys: Iterable<string>): [string, number][] =>
  [...keys].map((key, place) => [key, first + place])
const functionKeys = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, k) => `F${from + k}`)
const numpad = (digits: string) => [...digits].map((digit) => `Num${digit}`)

/** The hook's codes: those of a PC keyboard, with a mark of their own for keys that came later. */
export const HOOK_KEYCODES: ReadonlyMap<string, number> = new Map([
  ['Esc', 1],
  ...row(2, '1234567890-='),
  ...row(14, ['Backspace', 'Tab']),
  ...row(16, 'QWERTYUIOP[]'),
  ['Enter', 28],
  ...row(30, "ASDFGHJKL;'`"),
  ...row(43, '\\ZXCVBNM,./'),
  ['Num*', 55],
  ['Space', 57],
  ...row(59, functionKeys(1, 10)),
  ...row(71, [...numpad('789'), 'Num-', ...numpad('456'), 'Num+', ...numpad('1230'), 'Num.']),
  ...row(87, functionKeys(11, 12)),
  ...row(91, functionKeys(13, 15)),
  ...row(99, functionKeys(16, 24)),
  ['Num/', 0x0e35],
  ['Home', 0x0e47],
  ['PageUp', 0x0e49],
  ['End', 0x0e4f],
  ['PageDown', 0x0e51],
  ['Insert', 0x0e52],
  ['Delete', 0x0e53],
  ['↑', 0xe048],
  ['←', 0xe04b],
  ['→', 0xe04d],
  ['↓', 0xe050],
])

const HOOK_MOUSE: ReadonlyMap<string, number> = new Map([
  ['Mouse4', 4],
  ['Mouse5', 5],
])

/** The keys to hold: one key or one mouse button, and at least these modifiers. */
export interface HookSpec {
  keycode: number | null
  mouseButton: number | null
  ctrl: boolean
  meta: boolean
  alt: boolean
  shift: boolean
}

export interface HookEvent {
  keycode?: number
  button?: unknown
  ctrlKey: boolean
  metaKey: boolean
  altKey: boolean
  shiftKey: boolean
}

/** The main key is null without one, and with two. */
function splitKeys(keys: readonly string[]): { modifiers: Modifier[]; main: string | null } {
  const [main = null, ...others] = keys.filter((key) => !isModifier(key))
  return {
    modifiers: MODIFIERS.filter((modifier) => keys.includes(modifier)),
    main: others.length > 0 ? null : main,
  }
}

/** Equal for equal combinations, in whatever order their keys were written down. */
export function comboId(keys: readonly string[]): string {
  const { modifiers, main } = splitKeys(keys)
  return [...modifiers, main ?? '?'].join('+')
}

function acceleratorKey(key: string): string | undefined {
  if (/^(?:[A-Z0-9]|F(?:[1-9]|1\d|2[0-4]))$/.test(key)) return key
  return /^Num\d$/.test(key) ? key.toLowerCase() : NAMED_ACCELERATOR.get(key)
}

/** The runtime's name for a shortcut, or null for keys that it does not support. */
export function toAccelerator(keys: readonly string[], platform: NodeJS.Platform): string | null {
  const { modifiers, main } = splitKeys(keys)
  const key = main && acceleratorKey(main)
  if (!key) return null
  const names: Record<Modifier, string> = {
    Ctrl: 'Control',
    Meta: platform === 'darwin' ? 'Command' : 'Super',
    Alt: 'Alt',
    Shift: 'Shift',
  }
  return [...modifiers.map((modifier) => names[modifier]), key].join('+')
}

export function toHookSpec(keys: readonly string[]): HookSpec | null {
  const { modifiers, main } = splitKeys(keys)
  if (main === null) return null
  const keycode = HOOK_KEYCODES.get(main) ?? null
  const mouseButton = HOOK_MOUSE.get(main) ?? null
  if (keycode === null && mouseButton === null) return null
  const holds = (modifier: Modifier) => modifiers.includes(modifier)
  return { keycode, mouseButton, ctrl: holds('Ctrl'), meta: holds('Meta'), alt: holds('Alt'), shift: holds('Shift') }
}

/** Modifiers do not matter: letting go of the main key is enough. */
export const hookMatchesUp = (spec: HookSpec, event: HookEvent): boolean =>
  spec.keycode === null ? event.button === spec.mouseButton : event.keycode === spec.keycode

/** Further modifiers may be held, as they are in games. */
export const hookMatchesDown = (spec: HookSpec, event: HookEvent): boolean =>
  hookMatchesUp(spec, event) &&
  (event.ctrlKey || !spec.ctrl) &&
  (event.metaKey || !spec.meta) &&
  (event.altKey || !spec.alt) &&
  (event.shiftKey || !spec.shift)

interface Planned {
  status: ShortcutStatus
  accelerator: string | null
}

export interface ShortcutPlan extends Record<GlobalShortcut, Planned> {
  pushToTalk: Planned & { mode: 'hold' | 'toggle' | 'none'; hook: HookSpec | null }
}

/** Without the hook nobody sees a key go up: one press then opens the microphone, and the next one closes it. */
export function planShortcuts(
  bindings: ShortcutBindings,
  platform: NodeJS.Platform,
  hookAvailable: boolean,
): ShortcutPlan {
  const combos = GLOBAL_SHORTCUTS.flatMap((action) => (bindings[action] ? comboId(bindings[action]) : []))

  const plan = (keys: string[] | null): Planned => {
    if (!keys) return { status: 'unset', accelerator: null }
    const id = comboId(keys)
    if (combos.filter((combo) => combo === id).length > 1) return { status: 'duplicate', accelerator: null }
    const accelerator = toAccelerator(keys, platform)
    return { status: accelerator ? 'ok' : 'invalid', accelerator }
  }

  const planPushToTalk = (keys: string[] | null): ShortcutPlan['pushToTalk'] => {
    const planned = plan(keys)
    const isHeld = hookAvailable && keys && (planned.status === 'ok' || planned.status === 'invalid')
    const hook = isHeld ? toHookSpec(keys) : null
    if (hook) return { status: 'ok', accelerator: null, mode: 'hold', hook }
    return { ...planned, mode: planned.accelerator ? 'toggle' : 'none', hook }
  }

  return {
    pushToTalk: planPushToTalk(bindings.pushToTalk),
    toggleMute: plan(bindings.toggleMute),
    toggleDeafen: plan(bindings.toggleDeafen),
    toggleOverlay: plan(bindings.toggleOverlay),
  }
}
