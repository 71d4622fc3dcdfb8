/**
 * The native hook that sees every key and mouse button of the system, so that a key can be held to talk while a game has
 * the keyboard. Nothing that it reports may be logged or leave the host.
 */
import { createRequire } from 'node:module'
import type { HookEvent } from './keys'
import { log } from './log'

export interface InputHook {
  on(event: 'keydown' | 'keyup' | 'mousedown' | 'mouseup', listener: (event: HookEvent) => void): unknown
  start(): void
  stop(): void
}

let loaded: InputHook | null | undefined

/** Tried once a process; null where there is none. */
export function loadHook(): InputHook | null {
  if (loaded === undefined) loaded = tryHook()
  return loaded
}

function tryHook(): InputHook | null {
  if (process.env.KELVA_DISABLE_HOOK === '1') {
    log.info('push-to-talk hook disabled (KELVA_DISABLE_HOOK); falling back to a toggle shortcut')
    return null
  }
  // Started without a display it ends the whole process, and no catch sees that.
  if (process.platform === 'linux' && !process.env.DISPLAY) {
    log.info('push-to-talk hook needs a display; falling back to a toggle shortcut')
    return null
  }
  try {
    return createRequire(__filename)('uiohook-napi').uIOhook
  } catch (error) {
    log.warn('push-to-talk hook could not be loaded; falling back to a toggle shortcut', error)
    return null
  }
}
