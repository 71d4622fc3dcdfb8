/** The platform's own settings: the fields of each, and their defaults. */

import { CINEMA_LIMITS } from '../cinema'
import { LIMITS, MIB } from '../limits'
import type { LocalizedText } from '../localizedText'
import type { EarnRuleCode } from '../market'
import type { FeatureFlags } from '../platformConfig'
import { RECORDING_LIMITS } from '../recordings'
import type { IsoTime, Snowflake } from '../records'
import { MINIMUM_AGE } from '../validators'

export const BANNER_TONES = ['info', 'warning', 'danger'] as const
export type BannerTone = (typeof BANNER_TONES)[number]

/** Written by the staff, who leave out neither language. */
export type BothLanguages = Required<LocalizedText>

const NO_TEXT: BothLanguages = { tr: '', en: '' }

/** The text for senders whose message the platform's own list has blocked, unless the list has its own text. */
export const DEFAULT_BLOCK_MESSAGE: BothLanguages = {
  tr: 'Mesajın KELVA topluluk kuralları tarafından engellendi.',
  en: 'Your message was blocked by the KELVA community guidelines.',
}

export const SHOWCASE_MAX = 6
export const SIGNUP_AGE = { min: MINIMUM_AGE, max: 18 } as const

/** Lowest and highest value, both included, as of all bounds here. */
export const DISCOVERY_BOUNDS = { minAgeDays: [0, 30], minMembers: [1, 100] } as const

/** The upper bounds are the limits that are built into the platform. */
export const LIMIT_BOUNDS = {
  messageFileMb: [1, LIMITS.fileSize / MIB],
  communitiesOwned: [1, LIMITS.communitiesOwned],
  communitiesJoined: [10, LIMITS.communitiesJoined],
  recordingsConcurrent: [1, RECORDING_LIMITS.concurrentMax],
  recordingRetentionDays: [1, RECORDING_LIMITS.retentionDays],
} as const

// ── Economy ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** In `shadow` the rules are worked out and nobody is paid; in `staff` only the team earns. */
export const ECONOMY_MODES = ['off', 'shadow', 'staff', 'live'] as const
export type EconomyMode = (typeof ECONOMY_MODES)[number]

/** Amounts are ZEL, unless the name says kuruş or lira (`Try`). */
export interface EconomySettings {
  mode: EconomyMode
  marketEnabled: boolean
  /** Codes for ZEL. Turning it on takes two people, turning it off one. */
  zelRedeemEpinEnabled: boolean
  /** At 0 nobody earns anything. */
  monthlyRewardBudgetTry: number
  /** What 1 ZEL counts as in the platform's books; people never see it. */
  zelReferenceValueKurus: number
  /** Days and weeks are those of Istanbul. */
  userDailyCap: number
  userWeeklyCap: number
  lotExpiryDays: number
  epinRedeemMonthlyCap: number
  epinMinAccountAgeDays: number
  inviteHoldDays: number
  multiplierCeilingPercent: number
  /** From this score on, earnings are held and codes are closed. */
  riskThreshold: number
  inviteRequiresPhone: boolean
  sponsorQuestsEnabled: boolean
  /** A larger adjustment, or a larger sum of one person's adjustments in a day, takes two people. */
  adjustTwoPersonAbove: number
  /** Codes for lira. */
  epinTryEnabled: boolean
  tryOrderDailyLimit: number
  tryOrderMaxKurus: number
  zelEpinRequiresPhone: boolean
  /** Codes for ZEL stop once this share of the month's budget is used. */
  zelEpinBudgetLockPercent: number
}

export const ECONOMY_BOUNDS = {
  monthlyRewardBudgetTry: [0, 100_000_000],
  zelReferenceValueKurus: [1, 100_000],
  userDailyCap: [0, 100_000],
  userWeeklyCap: [0, 700_000],
  lotExpiryDays: [30, 3650],
  epinRedeemMonthlyCap: [0, 1_000_000],
  epinMinAccountAgeDays: [0, 3650],
  inviteHoldDays: [0, 90],
  multiplierCeilingPercent: [0, 100],
  riskThreshold: [1, 100],
  adjustTwoPersonAbove: [0, 1_000_000],
  tryOrderDailyLimit: [1, 50],
  tryOrderMaxKurus: [100, 10_000_000],
  zelEpinBudgetLockPercent: [1, 100],
} as const satisfies Partial<Record<keyof EconomySettings, readonly [min: number, max: number]>>

const ECONOMY_DEFAULTS: EconomySettings = {
  mode: 'off',
  marketEnabled: false,
  zelRedeemEpinEnabled: false,
  monthlyRewardBudgetTry: 5000,
  zelReferenceValueKurus: 10,
  userDailyCap: 60,
  userWeeklyCap: 300,
  lotExpiryDays: 365,
  epinRedeemMonthlyCap: 1000,
  epinMinAccountAgeDays: 30,
  inviteHoldDays: 7,
  multiplierCeilingPercent: 100,
  riskThreshold: 50,
  inviteRequiresPhone: true,
  sponsorQuestsEnabled: false,
  adjustTwoPersonAbove: 500,
  epinTryEnabled: false,
  tryOrderDailyLimit: 3,
  tryOrderMaxKurus: 100_000,
  zelEpinRequiresPhone: true,
  zelEpinBudgetLockPercent: 90,
}

/** The numbers of each earning rule that the staff can set, with their bounds, in the order of the editor. */
export const REWARD_RULE_BOUNDS: Record<EarnRuleCode, Readonly<Record<string, readonly [min: number, max: number]>>> = {
  voice_active_daily: { minutes: [1, 600] },
  voice_active_hour_bonus: { minutes: [1, 600], minTrustedMinutes: [0, 600] },
  streak_7: { days: [2, 60] },
  message_appreciated: {
    reactors: [2, 50],
    reactorAccountAgeDays: [0, 365],
    reactorMemberDays: [0, 365],
    minCommunityMembers: [2, 100_000],
  },
  invite_activated: { activeDays: [1, 7], windowDays: [1, 30], clawbackDays: [0, 365] },
  event_hosted: { participants: [2, 100], minutes: [5, 600], participantAccountAgeDays: [0, 365] },
  community_milestone_50: { members: [10, 1_000_000], holdDays: [0, 90] },
  community_milestone_250: { members: [10, 1_000_000], holdDays: [0, 90] },
  community_milestone_1000: { members: [10, 1_000_000], holdDays: [0, 90] },
  quest_completed: {},
  arena_rating_completed: {},
  arena_good_teammate_weekly: { ratings: [1, 100], yesPercent: [50, 100], sessions: [1, 50] },
  arena_squad_formed: { days: [1, 7], windowDays: [1, 30], minutes: [1, 600] },
}

// ── Arena ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface LabelledCode {
  code: string
  label: BothLanguages
}

/** Times carry their unit in the name. */
export interface ArenaSettings {
  /** Opens the pool of those from 15 to 17. */
  teenPool: boolean
  regions: LabelledCode[]
  listingMinutes: number
  readyCheckSeconds: number
  ticketWidenPromptMinutes: number
  ticketExpireMinutes: number
  /** Ranks above and below a player's own: at first, how often one more is added, and how far it goes. */
  rankRangeStart: number
  rankWidenSeconds: number
  rankRangeMaxRanked: number
  rankRangeMaxOther: number
  scoreWeights: { rank: number; role: number; trust: number; wait: number }
  /** For the first, second, third and every later match declined within a day. */
  declinePenaltyMinutes: number[]
  sessionEndedOpenMinutes: number
  sessionEmptyEndMinutes: number
  sessionMaxHours: number
  leftEarlyMinutes: number
  punctualMinutes: number
  guestsMax: number
  ratingWindowHours: number
  /** Votes between people who talked for less do not count. */
  minOverlapSeconds: number
  pairRatingDays: number
  ratingDelayMinutes: number
  noRematchDays: number
  trustWeights: { rematch: number; completion: number; punctuality: number }
  trustPrior: number
  trustPriorWeight: number
  trustHalfLifeDays: number
  trustMinRatings: number
  trustRecentSessions: number
  /** The lowest score of each band. */
  bandVeryGood: number
  bandGood: number
  bandMedium: number
  /** Players below it are brought together with each other only. */
  lowTrustBelow: number
  newPlayerMaxMinTrust: number
  /** What a vote weighs, by the band of who gives it. */
  raterWeights: { veryGood: number; normal: number; low: number; newPlayer: number }
  friendWeight: number
  newAccountDays: number
  newAccountWeight: number
  minTagRaters: number
  /** A review opens when complaints for one reason come from this many matches within the given days. */
  reviewSessions: number
  reviewDays: number
  reviewReasons: string[]
  squadMax: number
  squadInviteHours: number
  recentTeammateDays: number
  tags: LabelledCode[]
  reasons: LabelledCode[]
}

/** The bounds of a group apply to each of its values. */
export const ARENA_BOUNDS = {
  listingMinutes: [10, 240],
  readyCheckSeconds: [5, 60],
  ticketWidenPromptMinutes: [1, 60],
  ticketExpireMinutes: [2, 120],
  rankRangeStart: [0, 10],
  rankWidenSeconds: [5, 300],
  rankRangeMaxRanked: [0, 30],
  rankRangeMaxOther: [0, 30],
  scoreWeights: [0, 10],
  declinePenaltyMinutes: [0, 1440],
  sessionEndedOpenMinutes: [1, 60],
  sessionEmptyEndMinutes: [1, 120],
  sessionMaxHours: [1, 12],
  leftEarlyMinutes: [1, 30],
  punctualMinutes: [1, 30],
  guestsMax: [0, 2],
  ratingWindowHours: [1, 72],
  minOverlapSeconds: [60, 7200],
  pairRatingDays: [1, 90],
  ratingDelayMinutes: [60, 1440],
  noRematchDays: [1, 365],
  trustWeights: [0, 1],
  trustPrior: [0, 1],
  trustPriorWeight: [0, 100],
  trustHalfLifeDays: [1, 3650],
  trustMinRatings: [1, 100],
  trustRecentSessions: [5, 200],
  bandVeryGood: [1, 100],
  bandGood: [1, 100],
  bandMedium: [1, 100],
  lowTrustBelow: [0, 100],
  newPlayerMaxMinTrust: [0, 100],
  raterWeights: [0, 5],
  friendWeight: [0, 1],
  newAccountDays: [0, 90],
  newAccountWeight: [0, 1],
  minTagRaters: [1, 20],
  reviewSessions: [2, 20],
  reviewDays: [1, 90],
  squadMax: [2, 10],
  squadInviteHours: [1, 168],
  recentTeammateDays: [1, 90],
} as const satisfies Partial<Record<keyof ArenaSettings, readonly [min: number, max: number]>>

const ARENA_DEFAULTS: ArenaSettings = {
  teenPool: false,
  regions: [
    { code: 'TR', label: { tr: 'Türkiye', en: 'Türkiye' } },
    { code: 'EU', label: { tr: 'Avrupa', en: 'Europe' } },
  ],
  listingMinutes: 60,
  readyCheckSeconds: 15,
  ticketWidenPromptMinutes: 10,
  ticketExpireMinutes: 20,
  rankRangeStart: 2,
  rankWidenSeconds: 20,
  rankRangeMaxRanked: 4,
  rankRangeMaxOther: 8,
  scoreWeights: { rank: 0.4, role: 0.3, trust: 0.2, wait: 0.1 },
  declinePenaltyMinutes: [0, 1, 5, 15],
  sessionEndedOpenMinutes: 10,
  sessionEmptyEndMinutes: 15,
  sessionMaxHours: 4,
  leftEarlyMinutes: 5,
  punctualMinutes: 3,
  guestsMax: 2,
  ratingWindowHours: 24,
  minOverlapSeconds: 600,
  pairRatingDays: 7,
  ratingDelayMinutes: 60,
  noRematchDays: 30,
  trustWeights: { rematch: 0.6, completion: 0.25, punctuality: 0.15 },
  trustPrior: 0.8,
  trustPriorWeight: 5,
  trustHalfLifeDays: 60,
  trustMinRatings: 5,
  trustRecentSessions: 30,
  bandVeryGood: 85,
  bandGood: 70,
  bandMedium: 50,
  lowTrustBelow: 50,
  newPlayerMaxMinTrust: 70,
  raterWeights: { veryGood: 1.2, normal: 1, low: 0.5, newPlayer: 0.7 },
  friendWeight: 0.5,
  newAccountDays: 7,
  newAccountWeight: 0.3,
  minTagRaters: 3,
  reviewSessions: 3,
  reviewDays: 14,
  reviewReasons: ['rude', 'sabotage'],
  squadMax: 10,
  squadInviteHours: 48,
  recentTeammateDays: 30,
  tags: [
    { code: 'communication', label: { tr: 'İyi iletişim', en: 'Good communication' } },
    { code: 'team_player', label: { tr: 'Takım oyuncusu', en: 'Team player' } },
    { code: 'calm', label: { tr: 'Sakin', en: 'Calm' } },
    { code: 'tactical', label: { tr: 'Taktik bilen', en: 'Tactical' } },
    { code: 'patient', label: { tr: 'Yeni başlayana sabırlı', en: 'Patient with beginners' } },
    { code: 'fun', label: { tr: 'Eğlenceli', en: 'Fun' } },
  ],
  reasons: [
    { code: 'mic_off', label: { tr: 'Mikrofonu hep kapalıydı', en: 'Mic was always off' } },
    { code: 'rude', label: { tr: 'Kaba davrandı', en: 'Was rude' } },
    { code: 'left_match', label: { tr: 'Maçı bıraktı', en: 'Left the match' } },
    { code: 'rank_mismatch', label: { tr: 'Rankı tutmuyordu', en: 'Rank did not match' } },
    { code: 'sabotage', label: { tr: 'Oyunu sabote etti', en: 'Sabotaged the game' } },
    { code: 'other', label: { tr: 'Diğer', en: 'Other' } },
  ],
}

// ── All of them ─────────────────────────────────────────────────────────────────────────────────────────────────────

export interface SettingValues {
  maintenanceBanner: { enabled: boolean; tone: BannerTone; message: BothLanguages }
  registration: { open: boolean; closedMessage: BothLanguages }
  /** What a community needs to appear on Discover. */
  discovery: { minAgeDays: number; minMembers: number }
  /** The feedback bubble. */
  feedback: { enabled: boolean }
  /** The rule that every message of the platform has to pass. */
  globalAutomod: {
    enabled: boolean
    keywords: string[]
    allowList: string[]
    regexes: string[]
    domains: string[]
    message: BothLanguages
  }
  features: FeatureFlags
  /** They only lower the limits that are built in. */
  limits: Record<keyof typeof LIMIT_BOUNDS, number>
  /** Shown first on Discover, in this order. */
  discoveryShowcase: { communityIds: Snowflake[] }
  desktop: { minVersion: string | null }
  economy: EconomySettings
  cinema: { maxCommunityMembers: number }
  arena: ArenaSettings
  signupAge: { minAge: number }
  deviceVerification: { enabled: boolean }
  mailSender: { name: string; replyTo: string }
}
export type SettingKey = keyof SettingValues

export const SETTING_DEFAULTS: SettingValues = {
  maintenanceBanner: { enabled: false, tone: 'info', message: NO_TEXT },
  registration: { open: true, closedMessage: NO_TEXT },
  discovery: { minAgeDays: 1, minMembers: 3 },
  feedback: { enabled: true },
  globalAutomod: { enabled: false, keywords: [], allowList: [], regexes: [], domains: [], message: NO_TEXT },
  features: {
    gifs: true,
    boards: true,
    voice: true,
    video: true,
    screenShare: true,
    communityCreation: true,
    recording: true,
    cinema: false,
    arena: false,
  },
  limits: {
    messageFileMb: LIMITS.fileSize / MIB,
    communitiesOwned: LIMITS.communitiesOwned,
    communitiesJoined: LIMITS.communitiesJoined,
    recordingsConcurrent: RECORDING_LIMITS.concurrent,
    recordingRetentionDays: RECORDING_LIMITS.retentionDays,
  },
  discoveryShowcase: { communityIds: [] },
  desktop: { minVersion: null },
  economy: ECONOMY_DEFAULTS,
  cinema: { maxCommunityMembers: CINEMA_LIMITS.communityMembers },
  arena: ARENA_DEFAULTS,
  signupAge: { minAge: SIGNUP_AGE.min },
  deviceVerification: { enabled: true },
  mailSender: { name: '', replyTo: '' },
}

export interface StaffSetting<Key extends SettingKey = SettingKey> {
  key: Key
  value: SettingValues[Key]
  /** Absent while nobody has saved it. */
  updatedAt?: IsoTime
  updatedBy?: { displayName: string } | null
}

/** GET /staff/settings. A setting that nobody has saved may be missing. */
export interface StaffSettingsAnswer {
  settings: StaffSetting[]
  /** Switched off where the platform runs, whatever the setting says. */
  feedbackEnvDisabled: boolean
  /** Absent where it is on. */
  deviceVerificationEnv?: boolean
  /** The sender of e-mails, unless a setting names another one. */
  mailFrom: { name: string; address: string } | null
  /** Whether the public site has the notices that sponsored quests require; absent if it has not. */
  sponsoredQuestsSiteReady?: boolean
}

/** GET /staff/automod */
export interface GlobalAutomodAnswer {
  setting: StaffSetting<'globalAutomod'>
  /** Messages of these days; they are those of Istanbul. */
  blocked: { today: number; yesterday: number }
}

/** Whether the change loosens a safeguard. If it concerns the sign-up age or new devices, it then takes two people. */
export function isRelaxingChange<Key extends SettingKey>(
  key: Key,
  stored: SettingValues[Key],
  next: SettingValues[Key],
): boolean {
  if (key === 'signupAge') {
    return (next as SettingValues['signupAge']).minAge < (stored as SettingValues['signupAge']).minAge
  }
  return 'enabled' in stored && stored.enabled && 'enabled' in next && !next.enabled
}
