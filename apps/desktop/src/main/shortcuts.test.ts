/*
 * Feeds key events, system events and new bindings to createShortcuts and compares the messages
 * the page is sent. Electron and the input hook are replaced by the shared system object: grabbed
 * holds the registered combinations with their actions, taken lists those the system refuses, and
 * hook is what loadHook returns. All of it is renewed before each test, and createShortcuts must
 * come after that, because it subscribes to powerMonitor and the context's events when it is
 * created.
 */
import { EventEmitter } from 'node:events'
import type { ShortcutBindings } from '@kelva/shared/desktopBridge'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DesktopContext } from './context'
import { createShortcuts } from './shortcuts'

const system = vi.hoisted(() => ({
  grabbed: new Map<string, () => void>(),
  taken: new Set<string>(),
  power: null as unknown as EventEmitter,
  hook: null as (EventEmitter & { start(): void; stop(): void; running: boolean }) | null,
}))

vi.mock('electron', () => ({
  globalShortcut: {
    // Map.set returns the map, so a granted combination yields true. A taken one yields false and
    // is not recorded.
    register: (accelerator: string, act: () => void) =>
      !system.taken.has(accelerator) && Boolean(system.grabbed.set(accelerator, act)),
    unregister: (accelerator: string) => system.grabbed.delete(accelerator),
  },
  // A getter, because each test has a new emitter and a plain property would keep the value from
  // when the mock was made.
  get powerMonitor() {
    return system.power
  },
}))
vi.mock('./inputHook', () => ({ loadHook: () => system.hook }))

class Hook extends EventEmitter {
  running = false
  start() {
    this.running = true
  }
  stop() {
    this.running = false
  }
}

let told: unknown[]
let ctx: DesktopContext

beforeEach(() => {
  system.grabbed.clear()
  system.taken.clear()
  system.power = new EventEmitter()
  system.hook = new Hook()
  told = []
  ctx = {
    platform: 'linux',
    overlay: { active: true, hidden: false },
    events: new EventEmitter(),
    send: (_channel: string, event: unknown) => told.push(event),
  } as unknown as DesktopContext
})

const NONE: ShortcutBindings = { pushToTalk: null, toggleMute: null, toggleDeafen: null, toggleOverlay: null }
const V = { keycode: 47, ctrlKey: false, shiftKey: false, altKey: false, metaKey: false }
const talk = (active: boolean) => ({ type: 'pushToTalk', active })

test('a held key talks until it goes up, however often it repeats', () => {
  const shortcuts = createShortcuts(ctx)
  expect(shortcuts.register({ ...NONE, pushToTalk: ['V'] }).pushToTalk).toEqual({ status: 'ok', mode: 'hold' })
  system.hook!.emit('keydown', V)
  // The repeat reaches talk while it is already talking, so no second message is sent.
  system.hook!.emit('keydown', V)
  // The release of another key must not close the microphone.
  system.hook!.emit('keyup', { ...V, keycode: 46 })
  expect(told).toEqual([talk(true)])
  system.hook!.emit('keyup', V)
  expect(told).toEqual([talk(true), talk(false)])
  shortcuts.register(NONE)
  expect(system.hook!.running).toBe(false)
})

// The last column tells whether the microphone stays open. That holds only where mode, key and
// accelerator of push-to-talk remain the same; in the other cases exactly one closing message is
// expected.
test.each<[string, (shortcuts: ReturnType<typeof createShortcuts>) => void, boolean]>([
  ['other shortcuts change', ({ register }) => register({ ...NONE, pushToTalk: ['V'], toggleMute: ['F8'] }), true],
  ['another key is to talk', ({ register }) => register({ ...NONE, pushToTalk: ['B'] }), false],
  ['the binding goes', ({ register }) => register(NONE), false],
  ['the screen is locked', () => system.power.emit('lock-screen'), false],
  ['the computer goes to sleep', () => system.power.emit('suspend'), false],
  ['the room is left', () => ctx.events.emit('overlay', { active: false, hidden: false }), false],
  [
    'the hook has gone and the key now toggles',
    ({ register }) => {
      // With no hook the same key is planned as a toggle. The changed mode counts as a different
      // opener, so the held state is ended.
      system.hook = null
      register({ ...NONE, pushToTalk: ['V'] })
    },
    false,
  ],
  [
    'the hook cannot start again',
    ({ register }) => {
      // Unbinding stops the hook and already closes the microphone. The hook has to be stopped
      // first, or the next register would not call start at all.
      register(NONE)
      system.hook!.start = () => {
        throw new Error('refused')
      }
      expect(register({ ...NONE, pushToTalk: ['V'] }).pushToTalk).toEqual({ status: 'invalid', mode: 'none' })
    },
    false,
  ],
])('while the key is held, %s', (_, happens, staysOpen) => {
  const shortcuts = createShortcuts(ctx)
  shortcuts.register({ ...NONE, pushToTalk: ['V'] })
  system.hook!.emit('keydown', V)
  happens(shortcuts)
  expect(told).toEqual(staysOpen ? [talk(true)] : [talk(true), talk(false)])
})

test('a key that is held while joining a room opens the microphone there as soon as it repeats', () => {
  ctx.overlay = { active: false, hidden: false }
  createShortcuts(ctx).register({ ...NONE, pushToTalk: ['V'] })
  system.hook!.emit('keydown', V)
  // Entering the room ends the talking that began outside it, and the repeated key below opens it
  // again. The last event changes only hidden, so it sends nothing.
  ctx.events.emit('overlay', { active: true, hidden: false })
  system.hook!.emit('keydown', V)
  ctx.events.emit('overlay', { active: true, hidden: true })
  expect(told).toEqual([talk(true), talk(false), talk(true)])
})

test('without the hook one press opens the microphone and the next one closes it', () => {
  system.hook = null
  const { register } = createShortcuts(ctx)
  expect(register({ ...NONE, pushToTalk: ['F13'] })).toMatchObject({
    pushToTalk: { status: 'ok', mode: 'toggle' },
    hookAvailable: false,
  })
  system.grabbed.get('F13')!()
  // Registering again replaces the F13 action but leaves the talking state, as push-to-talk itself
  // is unchanged. The next press therefore closes the microphone.
  register({ ...NONE, pushToTalk: ['F13'], toggleMute: ['F8'] })
  expect(told).toEqual([talk(true)])
  system.grabbed.get('F13')!()
  expect(told).toEqual([talk(true), talk(false)])
})

test('what the system refuses is reported, and the rest works', () => {
  system.taken.add('F8')
  const { register } = createShortcuts(ctx)
  // F8 alone is refused, while F8 with Ctrl is a different accelerator and is granted.
  const report = register({ ...NONE, toggleMute: ['F8'], toggleDeafen: ['F9'], toggleOverlay: ['F8', 'Ctrl'] })
  expect(report).toMatchObject({
    toggleMute: { status: 'conflict' },
    toggleDeafen: { status: 'ok' },
    toggleOverlay: { status: 'ok' },
  })
  register({ ...NONE, toggleDeafen: ['F10'] })
  // Each register call first drops the earlier combinations, so neither F9 nor the panel's
  // shortcut is left.
  expect([...system.grabbed.keys()]).toEqual(['F10'])
})

test("the voice panel's shortcut is taken from other programs only in voice", () => {
  ctx.overlay = { active: false, hidden: false }
  createShortcuts(ctx).register({ ...NONE, toggleOverlay: ['F8'] })
  expect(system.grabbed.has('F8')).toBe(false)
  const room = (active: boolean) => {
    // The context must be updated before the event goes out, since the panel's shortcut reads
    // ctx.overlay and not the event's argument.
    ctx.overlay = { active, hidden: false }
    ctx.events.emit('overlay', ctx.overlay)
  }
  room(true)
  const toggled = vi.fn()
  ctx.events.on('overlayToggle', toggled)
  system.grabbed.get('F8')!()
  expect(toggled).toHaveBeenCalledOnce()
  room(false)
  expect(system.grabbed.has('F8')).toBe(false)
})
