/**
 * The preferences record that every account keeps on the server. The client receives it whole and changes it by partial
 * updates. This module runs outside the page as well and touches neither browser nor build settings.
 */
import { DEFAULT_DESKTOP_PREFS, type DesktopPrefs } from '@kelva/shared/desktopBridge'
import type { ThemePreference } from '@kelva/tokens/themes'
import type { RailLayoutFolder } from './railLayout'
import type { IsoTime, LocaleCode, Snowflake } from './records'

export interface AppearancePrefs {
  sidebarDensity: 'cozy' | 'compact'
  reducedTransparency: boolean
  showAvatarsInCompact: boolean
}

export interface AccessibilityPrefs {
  focusIndicators: 'auto' | 'always'
  presenceLabels: boolean
  animationLevel: 'full' | 'reduced' | 'none'
  announceMessages: boolean
}

export interface SoundSettings {
  /** 0 to 100. */
  volume: number
  message: boolean
  mention: boolean
  call: boolean
  voice: boolean
}

export interface QuietHours {
  enabled: boolean
  /** Times of day such as "23:00", in the user's time zone. */
  start: string
  end: string
  friendsBypass: boolean
}

export interface NotificationPrefs {
  desktop: boolean
  unreadBadge: boolean
  taskbarFlash: boolean
  sounds: SoundSettings
  eventReminders: boolean
  emailDigest: boolean
  dndAllowCalls: boolean
  pushPreviews: boolean
  /** Toasts for earned ZEL. */
  zelToasts: boolean
  quietHours: QuietHours
}

export interface PrivacyPrefs {
  dmFrom: 'everyone' | 'friends' | 'community'
  friendRequestsFrom: 'everyone' | 'friends-of-friends' | 'community'
  messageScan: 'off' | 'non-friends' | 'all'
  sensitiveMedia: 'show' | 'blur' | 'block'
  showActivity: boolean
  discoverableByEmail: boolean
  readReceipts: boolean
  minor?: boolean
}

export interface VoicePrefs {
  /** null means the system's default device. */
  inputDeviceId: string | null
  outputDeviceId: string | null
  cameraDeviceId: string | null
  /** Percent, 0 to 200; 100 leaves the sound unchanged. */
  inputVolume: number
  outputVolume: number
  mode: 'voice-activity' | 'push-to-talk'
  sensitivityAuto: boolean
  /** dBFS, −100 to 0. */
  sensitivityDb: number
  echoCancellation: boolean
  noiseSuppression: boolean
  autoGainControl: boolean
  enhancedNoiseSuppression: boolean
  /** 0 to 2000. */
  pttReleaseDelayMs: number
  /** Percent by user identifier; users at 100 have no entry. */
  userVolumes: Record<Snowflake, number>
  e2eeIndicator: boolean
}

export interface Keybind {
  action: string
  /** Modifier tokens first, then one key. */
  keys: string[]
  global: boolean
}

export interface OnboardingState {
  completedAt: IsoTime | null
  step: string | null
  interests: string[]
}

export interface UserSettings {
  theme: ThemePreference
  accent: string | null
  density: 'cozy' | 'compact'
  /** 12 to 20. */
  fontScale: number
  /** Percent, 80 to 150. */
  zoom: number
  reducedMotion: 'system' | 'reduce' | 'full'
  /** Percent, 0 to 100. */
  saturation: number
  highContrast: boolean
  streamerMode: boolean
  developerMode: boolean
  hour24: boolean
  locale: LocaleCode
  /** An IANA name; empty means `DEFAULT_TIME_ZONE`. */
  timezone: string
  communityOrder: Snowflake[]
  communityFolders: RailLayoutFolder[]
  appearance: AppearancePrefs
  accessibility: AccessibilityPrefs
  notifications: NotificationPrefs
  privacy: PrivacyPrefs
  voice: VoicePrefs
  desktop: DesktopPrefs
  keybinds: Keybind[]
  onboarding: OnboardingState
}

/** The parts of the record that a patch changes field by field; everything else it replaces whole. */
export const SETTINGS_RECORD_GROUPS = [
  'appearance',
  'accessibility',
  'notifications',
  'privacy',
  'voice',
  'desktop',
  'onboarding',
] as const

type SettingsGroup = (typeof SETTINGS_RECORD_GROUPS)[number]

/**
 * Body of PATCH `/users/@me/settings`: only the changed fields, except that `sounds`, `quietHours` and `keybinds` are
 * sent whole. Folders change through the rail's own requests.
 */
export type UserSettingsPatch = Partial<Omit<UserSettings, SettingsGroup | 'communityFolders'>> & {
  [Group in SettingsGroup]?: Partial<UserSettings[Group]>
}

/** The record, or an earlier patch, with the patch laid over it. */
export function mergeSettingsPatch<Base extends UserSettings | UserSettingsPatch>(
  base: Base,
  patch: UserSettingsPatch,
): Base {
  const merged: Record<string, unknown> = { ...base }
  for (const [field, value] of Object.entries(patch)) {
    if (value === undefined) continue
    const isGroup = (SETTINGS_RECORD_GROUPS as readonly string[]).includes(field)
    const hasFields = typeof value === 'object' && value !== null && !Array.isArray(value)
    merged[field] = isGroup && hasFields ? { ...(merged[field] as object | undefined), ...value } : value
  }
  return merged as Base
}

export interface CustomStatusPatch {
  emoji?: string | null
  text: string
  expiresAt?: IsoTime | null
}

/** Body of PATCH `/users/@me`. */
export interface ProfilePatch {
  displayName?: string
  bio?: string
  pronouns?: string
  accentColor?: string | null
  tags?: string[]
  locale?: LocaleCode
  status?: 'online' | 'idle' | 'dnd' | 'invisible'
  customStatus?: CustomStatusPatch | null
  avatarAttachmentId?: Snowflake | null
  bannerAttachmentId?: Snowflake | null
  bannerArt?: string | null
}

/** Body of PATCH `/users/@me/rail/folders/:id`; at least one of the two. */
export interface RailFolderPatch {
  name?: string
  color?: string | null
}

// ── What a field is while a record leaves it out ────────────────────────────────────────────────────────────────────

export const DEFAULT_TIME_ZONE = 'Europe/Istanbul'

export const DEFAULT_APPEARANCE_PREFS: AppearancePrefs = {
  sidebarDensity: 'cozy',
  reducedTransparency: false,
  showAvatarsInCompact: true,
}

export const DEFAULT_ACCESSIBILITY_PREFS: AccessibilityPrefs = {
  focusIndicators: 'auto',
  presenceLabels: false,
  animationLevel: 'full',
  announceMessages: false,
}

export const SOUND_DEFAULTS: SoundSettings = { volume: 70, message: false, mention: true, call: true, voice: true }

export const QUIET_HOURS_DEFAULT: QuietHours = { enabled: false, start: '23:00', end: '08:00', friendsBypass: false }

export const DEFAULT_NOTIFICATION_PREFS: NotificationPrefs = {
  desktop: true,
  unreadBadge: true,
  taskbarFlash: true,
  sounds: SOUND_DEFAULTS,
  eventReminders: true,
  emailDigest: false,
  dndAllowCalls: true,
  pushPreviews: true,
  zelToasts: true,
  quietHours: QUIET_HOURS_DEFAULT,
}

export const DEFAULT_PRIVACY_PREFS: PrivacyPrefs = {
  dmFrom: 'community',
  friendRequestsFrom: 'everyone',
  messageScan: 'non-friends',
  sensitiveMedia: 'blur',
  showActivity: true,
  discoverableByEmail: false,
  readReceipts: true,
}

export const DEFAULT_VOICE_PREFS: VoicePrefs = {
  inputDeviceId: null,
  outputDeviceId: null,
  cameraDeviceId: null,
  inputVolume: 100,
  outputVolume: 100,
  mode: 'voice-activity',
  sensitivityAuto: true,
  sensitivityDb: -55,
  echoCancellation: true,
  noiseSuppression: true,
  autoGainControl: true,
  enhancedNoiseSuppression: true,
  pttReleaseDelayMs: 200,
  userVolumes: {},
  e2eeIndicator: true,
}

export const DEFAULT_ONBOARDING: OnboardingState = { completedAt: null, step: null, interests: [] }

export const DEFAULT_SETTINGS_GROUPS: Pick<UserSettings, SettingsGroup> = {
  appearance: DEFAULT_APPEARANCE_PREFS,
  accessibility: DEFAULT_ACCESSIBILITY_PREFS,
  notifications: DEFAULT_NOTIFICATION_PREFS,
  privacy: DEFAULT_PRIVACY_PREFS,
  voice: DEFAULT_VOICE_PREFS,
  desktop: DEFAULT_DESKTOP_PREFS,
  onboarding: DEFAULT_ONBOARDING,
}

// ── Rules ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Times of day from 00:00 to 23:59. */
export const TIME_OF_DAY_PATTERN = /^(?:[01]\d|2[0-3]):[0-5]\d$/

export const CUSTOM_STATUS_CLEAR_PRESETS = ['never', '30m', '1h', '4h', 'today'] as const
export type CustomStatusClearPreset = (typeof CUSTOM_STATUS_CLEAR_PRESETS)[number]

const CLEAR_AFTER_MINUTES = { '30m': 30, '1h': 60, '4h': 240 } as const

/** When a custom status chosen now ends; null for never. "today" ends with the day of this device. */
export function customStatusExpiry(preset: CustomStatusClearPreset, now = new Date()): IsoTime | null {
  if (preset === 'never') return null
  const end = new Date(now)
  if (preset === 'today') end.setHours(23, 59, 59, 999)
  else end.setTime(now.getTime() + CLEAR_AFTER_MINUTES[preset] * 60_000)
  return end.toISOString()
}
