/** Shortcuts that work everywhere on the system, and keys held to talk. Above all no microphone may stay open. */
import type { ShortcutBindings, ShortcutEvent, ShortcutReport } from '@kelva/shared/desktopBridge'
import { globalShortcut, powerMonitor } from 'electron'
import { IPC } from '../ipc'
import type { DesktopContext } from './context'
import { type InputHook, loadHook } from './inputHook'
import { type HookEvent, type HookSpec, hookMatchesDown, hookMatchesUp, planShortcuts } from './keys'
import { log } from './log'

export interface Shortcuts {
  /** Replaces all earlier bindings. */
  register(bindings: ShortcutBindings): ShortcutReport
  dispose(): void
}

export function createShortcuts(ctx: DesktopContext): Shortcuts {
  const registered = new Set<string>()
  const panelKey = createPanelKey(ctx)
  const hold = createHold(
    () => talk(true),
    () => talk(false),
  )
  /** The bindings that open the microphone: while they stay the same, new bindings do not close it. */
  let opener = ''
  let talking = false

  const tell = (event: ShortcutEvent) => ctx.send(IPC.shortcutEvent, event)

  function talk(active: boolean) {
    if (active === talking) return
    talking = active
    tell({ type: 'pushToTalk', active })
  }
  const release = () => talk(false)
  // Nobody sees the key go up on the lock screen, or in front of another person's desktop.
  powerMonitor.on('lock-screen', release)
  powerMonitor.on('user-did-resign-active', release)
  powerMonitor.on('suspend', release)
  // Every room begins and ends in silence. A key that is really held repeats itself and opens the microphone again.
  let inRoom = ctx.overlay.active
  ctx.events.on('overlay', ({ active }) => {
    if (active !== inRoom) release()
    inRoom = active
  })

  /** Returns whether the system granted the combination. */
  function grab(accelerator: string, act: () => void): boolean {
    const granted = tryRegister(accelerator, act)
    if (granted) registered.add(accelerator)
    return granted
  }
  function dropAll() {
    for (const accelerator of registered) globalShortcut.unregister(accelerator)
    registered.clear()
  }

  return {
    register(bindings) {
      dropAll()
      const hook = loadHook()
      const plan = planShortcuts(bindings, ctx.platform, hook !== null)
      const { pushToTalk } = plan
      const report: ShortcutReport = {
        pushToTalk: { status: pushToTalk.status, mode: pushToTalk.mode },
        toggleMute: { status: plan.toggleMute.status },
        toggleDeafen: { status: plan.toggleDeafen.status },
        toggleOverlay: { status: plan.toggleOverlay.status },
        hookAvailable: hook !== null,
      }

      if (!panelKey.use(plan.toggleOverlay.accelerator)) report.toggleOverlay.status = 'conflict'
      for (const type of ['toggleMute', 'toggleDeafen'] as const) {
        const { accelerator } = plan[type]
        if (accelerator && !grab(accelerator, () => tell({ type }))) report[type].status = 'conflict'
      }

      if (!hold.use(hook, pushToTalk.hook)) report.pushToTalk = { status: 'invalid', mode: 'none' }
      if (pushToTalk.accelerator) {
        // A press outside a room must not count, or the first press in a room would seem to do nothing.
        if (grab(pushToTalk.accelerator, () => talk(ctx.overlay.active && !talking))) {
          log.info('push-to-talk registered as a toggle shortcut (no low-level hook)')
        } else report.pushToTalk.status = 'conflict'
      }

      const { status, mode } = report.pushToTalk
      const openedBy = status === 'ok' ? JSON.stringify([mode, pushToTalk.hook, pushToTalk.accelerator]) : ''
      if (openedBy !== opener) release()
      opener = openedBy
      return report
    },
    dispose() {
      panelKey.dispose()
      dropAll()
      hold.dispose()
    },
  }
}

function tryRegister(accelerator: string, act: () => void): boolean {
  try {
    return globalShortcut.register(accelerator, act)
  } catch {
    return false
  }
}

/** The voice panel's shortcut. Outside a voice room other programs may have the combination. */
function createPanelKey(ctx: DesktopContext) {
  let accelerator: string | null = null
  let registered = false

  /** False when the system refuses. */
  function sync(): boolean {
    const wanted = accelerator !== null && ctx.overlay.active
    if (accelerator === null || wanted === registered) return true
    if (!wanted) {
      drop()
      return true
    }
    registered = tryRegister(accelerator, () => ctx.events.emit('overlayToggle'))
    if (!registered) log.info(`Ses Paneli shortcut ${accelerator} is owned by another application`)
    return registered
  }
  function drop() {
    if (registered && accelerator) globalShortcut.unregister(accelerator)
    registered = false
  }
  ctx.events.on('overlay', sync)

  return {
    use(next: string | null): boolean {
      drop()
      accelerator = next
      return sync()
    },
    dispose() {
      ctx.events.off('overlay', sync)
      drop()
    },
  }
}

/** Follows the one key or mouse button that is held to talk. The hook runs only while there is one. */
function createHold(press: () => void, release: () => void) {
  let hook: InputHook | null = null
  let spec: HookSpec | null = null
  let running = false

  const onDown = (event: HookEvent) => {
    if (spec && hookMatchesDown(spec, event)) press()
  }
  const onUp = (event: HookEvent) => {
    if (spec && hookMatchesUp(spec, event)) release()
  }

  function run(wanted: boolean): boolean {
    if (!hook || wanted === running) return true
    try {
      if (wanted) hook.start()
      else hook.stop()
      running = wanted
      return true
    } catch (error) {
      log.warn(`push-to-talk hook could not be ${wanted ? 'started' : 'stopped'}`, error)
      return false
    }
  }

  return {
    /** False when the hook is needed and does not start. */
    use(available: InputHook | null, next: HookSpec | null): boolean {
      if (available && !hook) {
        hook = available
        hook.on('keydown', onDown)
        hook.on('keyup', onUp)
        hook.on('mousedown', onDown)
        hook.on('mouseup', onUp)
      }
      spec = next
      const succeeded = run(next !== null)
      if (next && !succeeded) spec = null
      return next === null || succeeded
    },
    dispose() {
      spec = null
      run(false)
    },
  }
}
