/** The actions of a person, the system or another program on the running host. Tests call these over the socket. */
import { app } from './app'
import { circumstances } from './computer'
import { nativeTheme, powerMonitor, pressShortcut, screen, takenElsewhere, uIOhook } from './devices'
import type { Page } from './pages'
import { chromium } from './runtime'
import { choose, dialogs, Notification, opened, summarise, Tray } from './surfaces'
import { BrowserWindow } from './windows'

const windowAt = (address: string) => {
  const found = BrowserWindow.getAllWindows().find(({ webContents }) => webContents.getURL().includes(address))
  if (!found) throw new Error(`No window shows ${address}`)
  return found
}

export const hands = {
  /** Where the browser's pages can be reached. */
  pages: () => chromium().endpoint,

  windows: () =>
    BrowserWindow.getAllWindows().map((window) => ({
      url: window.webContents.getURL(),
      visible: window.isVisible(),
      focused: window.isFocused(),
      minimized: window.isMinimized(),
      bounds: window.getBounds(),
      recorded: window.recorded,
    })),
  closeWindow: (address: string) => windowAt(address).close(),
  moveWindow: (address: string, x: number, y: number) => windowAt(address).setPosition(x, y),
  minimizeWindow: (address: string) => windowAt(address).minimize(),
  /** False when the host kept the key for itself. */
  press: (address: string, input: Parameters<Page['press']>[0]) => windowAt(address).webContents.press(input),
  crashPage: (address: string) => windowAt(address).webContents.crash(),

  trayMenu: () => summarise(Tray.last?.menu?.items),
  trayText: () => Tray.last?.tooltip,
  chooseInTray: (...labels: string[]) => choose(Tray.last?.menu, labels),
  clickTray: () => void Tray.last?.emit('click'),

  notifications: () =>
    [...Notification.shown].map(({ options: { title, body, hasReply } }) => ({ title, body, hasReply })),
  clickNotification: (title: string) => void take(title).emit('click', {}),
  replyTo: (title: string, text: string) => void take(title).emit('reply', { reply: text }, text),

  pressShortcut,
  /** By its code on a PC keyboard, whichever program has the keyboard. */
  holdKey: (keycode: number) => uIOhook.hold(keycode),
  releaseKey: (keycode: number) => uIOhook.release(keycode),
  takeShortcut: (accelerator: string) => void takenElsewhere.add(accelerator),
  power(event: 'lock-screen' | 'unlock-screen' | 'suspend' | 'resume') {
    uIOhook.lift()
    powerMonitor.emit(event)
  },
  change(now: Partial<typeof circumstances>) {
    Object.assign(circumstances, now)
    if (now.darkTheme !== undefined) nativeTheme.emit('updated')
  },
  unplugScreen: () => screen.unplug(),

  dialogs: () => dialogs.map(({ message }) => message),
  /** Addresses that the host gave to the system. */
  opened: () => opened,
  recorded: () => app.recorded,
  /** The system ends the program, as at the end of a session. */
  quit: () => app.quit(),
}

/** Using a notification also removes it. */
const take = (title: string) => {
  const found = [...Notification.shown].find(({ options }) => options.title === title)
  if (!found) throw new Error(`No notification "${title}"`)
  Notification.shown.delete(found)
  return found
}

export type Hands = typeof hands
