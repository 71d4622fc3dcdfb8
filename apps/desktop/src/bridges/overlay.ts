/** The voice panel's bridge script. */
import { contextBridge, ipcRenderer } from 'electron'
import { IPC } from '../ipc'
import type { OverlayBridge, OverlayCommand } from '../overlayView'
import { on } from './subscribe'

/**
 * `ready` travels on the same channel as the panel's other commands.
 */
const command = (type: OverlayCommand) => ipcRenderer.send(IPC.overlayCommand, { type })

const bridge: OverlayBridge = {
  onView(listener) {
    // Listening comes first, because a view sent in answer to `ready` would otherwise find nobody.
    const stop = on(IPC.overlayView, listener)
    command('ready')
    return stop
  },
  command,
  resize: (height) => ipcRenderer.send(IPC.overlayResize, height),
}
contextBridge.exposeInMainWorld('kelvaOverlay', bridge)
