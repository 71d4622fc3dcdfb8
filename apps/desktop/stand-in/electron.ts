/** The runtime's module, as the host gets it. */
import { EventEmitter } from 'node:events'
import { app } from './app'
import { globalShortcut, nativeTheme, powerMonitor, safeStorage, screen } from './devices'
import { ipcMain } from './ipcMain'
import { net } from './net'
import { strict } from './strict'
import { desktopCapturer, dialog, Menu, Notification, nativeImage, shell, systemPreferences, Tray } from './surfaces'
import { protocol, session } from './webSessions'
import { BrowserWindow } from './windows'

/**
 * Everything here is a shared instance or class, the same that hands.ts and the pages import. So
 * what a test changes there is what the host sees here, and a handler that it registers on ipcMain
 * is the one that pages reach.
 */
export const electron = {
  app,
  /** The update facility announces the end here. */
  autoUpdater: strict('autoUpdater', new EventEmitter()),
  BrowserWindow,
  desktopCapturer,
  dialog,
  globalShortcut,
  ipcMain,
  Menu,
  nativeImage,
  nativeTheme,
  net,
  Notification,
  powerMonitor,
  protocol,
  safeStorage,
  screen,
  session,
  shell,
  systemPreferences,
  Tray,
}
