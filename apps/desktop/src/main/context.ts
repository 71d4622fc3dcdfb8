/** The state that the host's services share. `index` creates the one instance when the host is loaded. */
import type { EventEmitter } from 'node:events'
import type { DesktopPrefs, DetectedGame, TrayState as PageTrayState, UpdateState } from '@kelva/shared/desktopBridge'
import type { BrowserWindow } from 'electron'
import type { Channel } from '../ipc'

export interface DesktopConfig {
  apiUrl: string
  gatewayUrl: string
  siteUrl: string
  /** null turns updating off. */
  updateFeedUrl: string | null
  /** A development server whose pages the main window shows; null in packaged builds. */
  devUrl: string | null
}

/** The host counts what is unread by itself. */
export type TrayState = Omit<PageTrayState, 'unread'> & { unread: number }

/** Events by which the services tell each other of changes. Each carries a whole record, never a part. */
export interface HostEvents {
  game: [DetectedGame | null]
  tray: [TrayState]
  update: [UpdateState]
  overlay: [{ active: boolean; hidden: boolean }]
  prefs: [prefs: DesktopPrefs, previous: DesktopPrefs]
  /** The shortcut or the tray wants the voice panel shown or hidden. */
  overlayToggle: []
}

export interface DesktopContext {
  readonly version: string
  readonly packaged: boolean
  /** Installed from the Windows Store, which looks after start-up and updates itself. */
  readonly store: boolean
  readonly platform: NodeJS.Platform
  readonly config: DesktopConfig
  readonly paths: {
    userData: string
    webRoot: string
    desktopRoot: string
    icons: string
    /** The bridge scripts of the three kinds of window. */
    mainBridge: string
    splashBridge: string
    overlayBridge: string
  }
  /** Pages from here count as the application's own. */
  readonly appOrigins: readonly string[]
  readonly startUrl: string
  prefs: DesktopPrefs
  readonly hardwareAccelerationActive: boolean
  main: BrowserWindow | null
  /** Whether somebody has asked for the main window before it was there. */
  wanted: boolean
  readonly whenWanted: Promise<void>
  /** Set whenever the host ends: the main window then closes instead of hiding. */
  quitting: boolean
  /** Without a tray a hidden window could not be found again. */
  hasTray: boolean
  locale: 'tr' | 'en'
  tray: TrayState
  update: UpdateState
  game: DetectedGame | null
  overlay: { active: boolean; hidden: boolean }
  readonly events: EventEmitter<HostEvents>
  /** Sends a message to the main window's page; without a page it is dropped. */
  send(channel: Channel, payload?: unknown): void
  /** Brings the main window forward, or the launcher before it; a main window still to come then opens visibly. */
  showMain(): void
}

export function originOf(url: string): string | null {
  try {
    const { protocol, host, origin } = new URL(url)
    return protocol === 'app:' ? `app://${host}` : origin
  } catch {
    return null
  }
}

/** Whether a page is the application's own, and so may have bridges, permissions and answers. */
export function isAppUrl({ appOrigins }: Pick<DesktopContext, 'appOrigins'>, url: string | null | undefined): boolean {
  const origin = url ? originOf(url) : null
  return origin !== null && appOrigins.includes(origin)
}
