/**
 * The native hook that sees every key and mouse button of the system, so that a key can be held to talk while a game has
 * the keyboard. Nothing that it reports may be logged or leave the host.
 */
import { createRequire } from 'node:module'
import { connect, type NetConnectOpts } from 'node:net'
import type { HookEvent } from './keys'
import { log } from './log'

export interface InputHook {
  on(event: 'keydown' | 'keyup' | 'mousedown' | 'mouseup', listener: (event: HookEvent) => void): unknown
  start(): void
  stop(): void
}

const DISPLAY_MS = 1000
const X11_PORT = 6000

/** The address of an X display's server; null for a name without one. */
export function displayAddress(display = ''): NetConnectOpts | null {
  const [, host, number] = /^(.*):(\d+)(?:\.\d+)?$/.exec(display) ?? []
  if (number === undefined) return null
  return host && host !== 'unix' ? { host, port: X11_PORT + Number(number) } : { path: `/tmp/.X11-unix/X${number}` }
}

function answers(address: NetConnectOpts): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address)
    const settle = (answer: boolean) => () => {
      socket.destroy()
      resolve(answer)
    }
    socket.on('connect', settle(true)).on('error', settle(false)).setTimeout(DISPLAY_MS, settle(false))
  })
}

/** On Linux without a display that answers, starting the hook ends the whole process, and nothing can catch that. */
let canStart = process.platform !== 'linux'

/** Finds out whether the hook may be started here. Before that, no hook is loaded. */
export async function prepareHook() {
  const display = displayAddress(process.env.DISPLAY)
  canStart ||= display !== null && (await answers(display))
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
  if (!canStart) {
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
