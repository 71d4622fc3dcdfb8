/** The launcher page's bridge script. */
import { contextBridge, ipcRenderer } from 'electron'
import { IPC } from '../ipc'
import type { SplashBridge } from '../splashView'
import { on } from './subscribe'

const bridge: SplashBridge = {
  onState(listener) {
    // As the listener is in place before `ready` goes out, a state sent in reply cannot be missed.
    const stop = on(IPC.splashState, listener)
    ipcRenderer.send(IPC.splashAction, 'ready')
    return stop
  },
  action: (id) => ipcRenderer.send(IPC.splashAction, id),
}
contextBridge.exposeInMainWorld('kelvaSplash', bridge)
