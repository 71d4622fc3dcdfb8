/*
 * Connects the messages of pages with the host's code. One-way messages are plain events of the
 * emitter, while requests go through a map that holds one handler for each channel, and answer()
 * returns a copy of what the handler gives.
 */
import { EventEmitter } from 'node:events'
import type Electron from 'electron'
import { strict } from './strict'

type Handler = (event: Electron.IpcMainInvokeEvent, ...args: unknown[]) => unknown

class IpcMain extends EventEmitter {
  private readonly handlers = new Map<string, Handler>()

  handle(channel: string, handler: Handler) {
    if (this.handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
    this.handlers.set(channel, handler)
  }

  /** Answers a page; a failure has the same text as in the runtime. */
  async answer(event: Electron.IpcMainInvokeEvent, channel: string, args: unknown[]): Promise<unknown> {
    try {
      const handler = this.handlers.get(channel)
      if (!handler) throw new Error(`No handler registered for '${channel}'`)
      // A result that cannot be copied, such as a function, throws here and so reaches the page
      // like a failure of the handler.
      return structuredClone(await handler(event, ...args))
    } catch (error) {
      throw new Error(`Error invoking remote method '${channel}': ${error}`)
    }
  }
}

export const ipcMain = strict('ipcMain', new IpcMain())
