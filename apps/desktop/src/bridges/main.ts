/** The main window's bridge script: the only way from the application to the host. */
import type { DesktopBridge } from '@kelva/shared/desktopBridge'
import { contextBridge, ipcRenderer } from 'electron'
import { type Channel, IPC } from '../ipc'
import { bootArgs } from './bootArgs'
import { on } from './subscribe'

/**
 * Whatever the page passes is dropped, so a method made here can serve directly as a click
 * handler. No answer comes back.
 */
const signals = (channel: Channel) => () => ipcRenderer.send(channel)
/**
 * Sent without an answer: the page does not learn whether the host accepted the payload.
 */
const sends = (channel: Channel) => (payload: unknown) => ipcRenderer.send(channel, payload)
/**
 * The page gets a promise, which rejects when the host's handler throws or none is registered for
 * the channel.
 */
const asks = (channel: Channel) => () => ipcRenderer.invoke(channel)
const hands = (channel: Channel) => (payload: unknown) => ipcRenderer.invoke(channel, payload)
/**
 * The payload's type comes from the member of `DesktopBridge` it is assigned to; nothing checks it
 * at run time. The result is the function that ends the subscription.
 */
const follows =
  <Payload>(channel: Channel) =>
  (listener: (payload: Payload) => void) =>
    on(channel, listener)

/**
 * Null when the argument is absent or cannot be parsed, and then no bridge is exposed at all.
 */
const boot = bootArgs(process.argv)

// Origins are compared as whole strings, scheme and port included. A page that fails the test
// finds no `kelvaDesktop` on its window.
if (boot?.allowedOrigins.includes(location.origin)) {
  const { version, apiUrl, gatewayUrl, siteUrl } = boot
  const { electron = '', chrome = '', v8 = '' } = process.versions
  const bridge: DesktopBridge = {
    version,
    platform: process.platform,
    versions: { electron, chrome, v8 },
    config: Object.freeze({ apiUrl, gatewayUrl, siteUrl }),
    applySettings: sends(IPC.settingsApply),
    checkForUpdates: asks(IPC.updateCheck),
    window: {
      minimize: signals(IPC.windowMinimize),
      maximize: signals(IPC.windowMaximize),
      close: signals(IPC.windowClose),
      goBack: signals(IPC.windowBack),
      goForward: signals(IPC.windowForward),
      getState: asks(IPC.windowGetState),
      onState: follows(IPC.windowState),
      getSize: asks(IPC.windowSizeGet),
      setSize: hands(IPC.windowSizeSet),
    },
    updates: {
      getState: asks(IPC.updateGetState),
      onState: follows(IPC.updateState),
      check: asks(IPC.updateCheck),
      install: signals(IPC.updateInstall),
    },
    notifications: {
      show: sends(IPC.notify),
      closeAll: signals(IPC.notifyCloseAll),
      onClick: follows(IPC.notifyClick),
      onReply: follows(IPC.notifyReply),
      // Two arguments become one object, because a channel's receiver is built around a single
      // payload.
      setBadge: (count, overlay) => ipcRenderer.send(IPC.badge, { count, overlay }),
      flash: signals(IPC.flash),
    },
    tray: { setState: sends(IPC.trayState), onAction: follows(IPC.trayAction) },
    deepLinks: {
      onOpen(listener) {
        // The subscription has to stand before the host hears `rendererReady`: a message that
        // arrives without a listener is lost.
        const stop = on(IPC.deepLink, listener)
        ipcRenderer.send(IPC.rendererReady)
        return stop
      },
    },
    shortcuts: { register: hands(IPC.shortcutsRegister), onEvent: follows(IPC.shortcutEvent) },
    screen: {
      getSources: asks(IPC.screenSources),
      select: hands(IPC.screenSelect),
      cancel: signals(IPC.screenCancel),
      // The wrapper calls the listener without arguments, so a payload on this channel does not
      // reach the page.
      onPickRequest: (listener) => on(IPC.screenPick, () => listener()),
    },
    activity: { current: asks(IPC.gameCurrent), onGame: follows(IPC.game), onIdle: follows(IPC.idle) },
    settings: { get: asks(IPC.settingsGet), relaunch: signals(IPC.relaunch), openSystem: sends(IPC.systemOpen) },
    overlay: {
      setState: sends(IPC.overlayState),
      onAction: follows(IPC.overlayAction),
      resetPosition: signals(IPC.overlayResetPosition),
    },
    auth: {
      getRefreshToken: asks(IPC.authGet),
      setRefreshToken: hands(IPC.authSet),
      getDeviceToken: asks(IPC.authDeviceGet),
      setDeviceToken: hands(IPC.authDeviceSet),
    },
  }
  // The page receives a copy whose functions are proxies, so `ipcRenderer` itself stays in the
  // bridge's own world.
  contextBridge.exposeInMainWorld('kelvaDesktop', bridge)
}
