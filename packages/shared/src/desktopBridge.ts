/** What the desktop host offers the page in its main window, and the records that travel between the two. */

type Subscribe<Payload> = (listener: (payload: Payload) => void) => () => void

export interface WindowState {
  maximized: boolean
  focused: boolean
  fullscreen: boolean
  canGoBack: boolean
  canGoForward: boolean
}

export const WINDOW_SIZE_PRESETS = ['auto', '1100x700', '1280x800', '1440x900', '1600x1000', '1920x1200'] as const
export type WindowSize = (typeof WINDOW_SIZE_PRESETS)[number]

export interface DesktopPrefs {
  openOnStartup: boolean
  startMinimized: boolean
  closeToTray: boolean
  hardwareAcceleration: boolean
  gameDetection: boolean
  manualGames: string[]
  updateChannel: 'stable' | 'beta'
  autoInstallUpdates: boolean
  voiceOverlay: boolean
  voiceOverlayWhen: 'minimized' | 'background'
  voiceOverlaySpeakingOnly: boolean
  /** Percent, 40 to 100. */
  voiceOverlayOpacity: number
}

export const DEFAULT_DESKTOP_PREFS: DesktopPrefs = {
  openOnStartup: false,
  startMinimized: false,
  closeToTray: true,
  hardwareAcceleration: true,
  gameDetection: true,
  manualGames: [],
  updateChannel: 'stable',
  autoInstallUpdates: true,
  voiceOverlay: true,
  voiceOverlayWhen: 'minimized',
  voiceOverlaySpeakingOnly: false,
  voiceOverlayOpacity: 90,
}

export type UpdateState =
  | { phase: 'idle' | 'checking' }
  | { phase: 'available' | 'downloaded'; version: string }
  /** `percent` is 0 to 100. */
  | {
      phase: 'downloading'
      version: string
      percent: number
      transferred: number
      total: number
      bytesPerSecond: number
    }
  /** `checkedAt` in ms since 1970. */
  | { phase: 'not-available'; checkedAt: number }
  | { phase: 'error'; message: string }
  | { phase: 'disabled'; reason: 'store' | 'dev' | 'no-feed' | 'unsupported' }

export interface DesktopNotification {
  id: string
  title: string
  body?: string
  icon: string | null
  tag?: string
  silent?: boolean
  /** The conversation that an inline reply goes to. */
  replyTo?: string
}

export interface TrayState {
  signedIn: boolean
  status: string
  micOff: boolean
  deafened: boolean
  /** In ms since 1970; −1 until it is taken back. */
  notificationsMutedUntil: number | null
  locale: 'tr' | 'en'
  /** Always 0 here, since the host takes the count from the badge. */
  unread: 0
}

export type TrayAction =
  | { type: 'status'; status: 'online' | 'idle' | 'dnd' | 'invisible' }
  | { type: 'toggleMute' | 'toggleDeafen' | 'checkUpdates' | 'open' }
  /** 0 ends the mute, null lets it last until it is taken back. */
  | { type: 'muteNotifications'; minutes: number | null }

export const GLOBAL_SHORTCUTS = ['pushToTalk', 'toggleMute', 'toggleDeafen', 'toggleOverlay'] as const
export type GlobalShortcut = (typeof GLOBAL_SHORTCUTS)[number]

export type ShortcutBindings = Record<GlobalShortcut, string[] | null>
export type ShortcutStatus = 'ok' | 'unset' | 'invalid' | 'conflict' | 'duplicate'

export interface ShortcutReport extends Record<GlobalShortcut, { status: ShortcutStatus }> {
  pushToTalk: { status: ShortcutStatus; mode: 'hold' | 'toggle' | 'none' }
  /** Whether the host sees keys being held and released anywhere on the system. */
  hookAvailable: boolean
}

export type ShortcutEvent = { type: 'toggleMute' } | { type: 'toggleDeafen' } | { type: 'pushToTalk'; active: boolean }

export interface ScreenSource {
  id: string
  name: string
  kind: 'screen' | 'window'
  /** A picture's data address, or an empty text. */
  thumbnail: string
  appIcon: string | null
}

export interface DetectedGame {
  name: string
  process: string
  /** In ms since 1970. */
  startedAt: number
}

export interface OverlayPerson {
  id: string
  name: string
  avatar: string | null
  initials: string
  /** How far the tint behind the initials is turned, as a CSS angle; null leaves it as it is. */
  color: string | null
  speaking: boolean
  muted: boolean
  deafened: boolean
  self: boolean
  streaming: boolean
  camera: boolean
}

/** The texts of the voice panel, which the page translates. */
export const OVERLAY_LABELS = [
  'mute',
  'unmute',
  'deafen',
  'undeafen',
  'leave',
  'open',
  'more',
  'quiet',
  'muted',
  'deafened',
  'streaming',
  'hide',
] as const

export interface OverlayState {
  channel: string
  place: string | null
  people: OverlayPerson[]
  muted: boolean
  deafened: boolean
  labels: Record<string, string>
}

export interface HostFacts {
  prefs: DesktopPrefs
  /** Whether this run draws with the graphics card; it changes only by a restart. */
  hardwareAccelerationActive: boolean
  openAtLogin: boolean
  /** Whether the program can start with the computer; older hosts don't say. */
  canOpenAtLogin?: boolean
  /** Installed from the Windows Store, which looks after start-up and updates itself. */
  store: boolean
}

/** `kelvaDesktop`, as the main window's page finds it. */
export interface DesktopBridge {
  version: string
  platform: string
  /** Versions of the runtime and its engines, each empty when unknown. */
  versions: { electron: string; chrome: string; v8: string }
  config: { apiUrl: string; gatewayUrl: string; siteUrl: string }
  applySettings(prefs: DesktopPrefs): void
  checkForUpdates?(): Promise<{ available: boolean; version?: string; state: UpdateState }>
  /** The long-lived tokens, in the host's encrypted store. */
  auth: {
    getRefreshToken(): Promise<string | null>
    setRefreshToken(token: string | null): Promise<void>
    getDeviceToken?(): Promise<string | null>
    setDeviceToken?(token: string | null): Promise<void>
  }
  window: {
    minimize(): void
    maximize(): void
    close(): void
    goBack(): void
    goForward(): void
    getState(): Promise<WindowState | null>
    onState: Subscribe<WindowState>
    getSize?(): Promise<WindowSize>
    setSize?(size: WindowSize): Promise<WindowSize>
  }
  updates: {
    getState(): Promise<UpdateState>
    onState: Subscribe<UpdateState>
    check(): Promise<{ available: boolean; version?: string; state: UpdateState }>
    install(): void
  }
  notifications: {
    show(notification: DesktopNotification): void
    closeAll(): void
    onClick: Subscribe<string>
    onReply: Subscribe<{ id: string; text: string }>
    setBadge(count: number, image: string | null): void
    flash(): void
  }
  tray: { setState(state: TrayState): void; onAction: Subscribe<TrayAction> }
  /** Subscribing tells the host that the page can follow links; it then delivers those that have waited. */
  deepLinks: { onOpen: Subscribe<string> }
  shortcuts: { register(bindings: ShortcutBindings): Promise<ShortcutReport>; onEvent: Subscribe<ShortcutEvent> }
  screen: {
    getSources(): Promise<ScreenSource[]>
    select(choice: { sourceId: string; audio: boolean }): Promise<void>
    cancel(): void
    onPickRequest: Subscribe<void>
  }
  activity: {
    current(): Promise<DetectedGame | null>
    onGame: Subscribe<DetectedGame | null>
    onIdle: Subscribe<boolean>
  }
  settings: {
    get(): Promise<HostFacts>
    relaunch(): void
    openSystem?(page: 'startup-apps' | 'store-updates'): void
  }
  /** Absent where the host cannot show the voice panel. */
  overlay?: {
    setState(state: OverlayState | null): void
    onAction: Subscribe<{ type: string }>
    resetPosition(): void
  }
}
