/** What the platform's operators switch for everybody: the announcement, the features and the economy. */

export interface PlatformAnnouncement {
  tone: 'info' | 'warning' | 'danger'
  message: { tr: string; en: string }
}

export interface FeatureFlags {
  gifs: boolean
  boards: boolean
  voice: boolean
  video: boolean
  screenShare: boolean
  communityCreation: boolean
  recording: boolean
  cinema: boolean
  arena: boolean
}

export interface EconomyFlags {
  heartbeat: boolean
  audience: 'none' | 'staff' | 'everyone'
  market: boolean
}

export interface PlatformConfig {
  announcement: PlatformAnnouncement | null
  features: FeatureFlags
  economy: EconomyFlags
}

export interface PlatformConfigPatch {
  /** null takes the announcement down, absence keeps it. */
  announcement?: PlatformAnnouncement | null
  features?: Partial<FeatureFlags>
  economy?: Partial<EconomyFlags>
}
