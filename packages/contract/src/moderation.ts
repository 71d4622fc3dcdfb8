/** What moderation speaks of: its choices, limits and records, for the page that asks and the platform that decides. */

import { MAX_TIMEOUT_MS } from './limits'
import type { PermissionName } from './permissions'
import type { IsoTime, ServerMessage, Snowflake, User } from './records'

// ── Automatic moderation ────────────────────────────────────────────────────────────────────────────────────────────

/** In the order in which the rule editor offers them. */
export const AUTOMOD_TRIGGERS = ['KEYWORD', 'SPAM', 'MENTION_SPAM', 'LINK', 'INVITE_LINK'] as const
export type AutoModTrigger = (typeof AUTOMOD_TRIGGERS)[number]

/** Characters for lengths, counts otherwise, unless the name says a unit. */
export const AUTOMOD_LIMITS = {
  rulesPerCommunity: 25,
  keywords: 1000,
  keywordLength: 60,
  regexes: 10,
  regexLength: 260,
  allowList: 100,
  domains: 100,
  /** The largest count in a `{n,m}` of an expression. */
  regexMaxRepeat: 100,
  customMessage: 150,
  nameLength: 100,
  mentionLimitMin: 1,
  mentionLimitMax: 50,
  duplicateLimitMin: 2,
  duplicateLimitMax: 20,
  duplicateWindowMinSec: 5,
  duplicateWindowMaxSec: 600,
} as const

export const MAX_TIMEOUT_SECONDS = MAX_TIMEOUT_MS / 1000

/** What a rule looks for; each trigger reads its own fields. */
export interface AutoModMetadata {
  keywords: string[]
  regexes: string[]
  allowList: string[]
  mentionLimit: number
  linkMode: 'deny' | 'allow'
  domains: string[]
  duplicateLimit: number
  duplicateWindowSec: number
}

export const AUTOMOD_METADATA_DEFAULTS: AutoModMetadata = {
  keywords: [],
  regexes: [],
  allowList: [],
  mentionLimit: 5,
  linkMode: 'deny',
  domains: [],
  duplicateLimit: 3,
  duplicateWindowSec: 30,
}

export const TRIGGER_METADATA_FIELDS = {
  KEYWORD: ['keywords', 'regexes', 'allowList'],
  SPAM: ['duplicateLimit', 'duplicateWindowSec'],
  MENTION_SPAM: ['mentionLimit'],
  LINK: ['linkMode', 'domains'],
  INVITE_LINK: [],
} as const satisfies Record<AutoModTrigger, readonly (keyof AutoModMetadata)[]>

export type AutoModAction =
  | { type: 'BLOCK_MESSAGE'; customMessage?: string }
  | { type: 'SEND_ALERT'; channelId: Snowflake }
  | { type: 'TIMEOUT'; durationSec: number }

export interface AutoModRule {
  id: Snowflake
  communityId: Snowflake
  name: string
  /** Cannot be changed later. */
  trigger: AutoModTrigger
  metadata: Partial<AutoModMetadata>
  /** Each kind at most once. */
  actions: AutoModAction[]
  exemptRoles: Snowflake[]
  /** A category covers its channels, a channel its threads. */
  exemptChannels: Snowflake[]
  enabled: boolean
}

/** One thing that a rule did about one message. */
export interface AutoModExecution {
  id: Snowflake
  communityId: Snowflake
  /** As it was called then. */
  ruleName: string
  userId: Snowflake
  channelId: Snowflake
  action: { type: AutoModAction['type']; durationSec?: number }
  /** What in the message the rule found. */
  matched?: string
  createdAt: IsoTime
}

// ── Safety ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export const RAID_LIMITS = {
  /** Joins a minute. */
  thresholdMin: 3,
  thresholdMax: 1000,
  maxPauseHours: 168,
  autoPauseMinutes: 60,
  alertCooldownMinutes: 10,
} as const

export interface SafetySettings {
  communityId: Snowflake
  /** 0 to 4: what members need before they may write. */
  verificationLevel: number
  /** 0 none, 1 members without roles, 2 everybody. */
  explicitContentFilter: number
  dmSpamFilter: boolean
  /** Joins a minute that raise an alert; 0 raises none. */
  raidJoinThreshold: number
  raidAutoPause: boolean
  /** A time in the past means that invites are not paused. */
  invitesPausedUntil: IsoTime | null
  joinsLastMinute: number
}

export interface RaidAlert {
  communityId: Snowflake
  joinsLastMinute: number
  threshold: number
  invitesPausedUntil: IsoTime | null
  at: IsoTime
}

// ── Reports ─────────────────────────────────────────────────────────────────────────────────────────────────────────

export const REPORT_TARGET_TYPES = ['MESSAGE', 'USER', 'COMMUNITY', 'CINEMA_SALON'] as const
export type ReportTargetType = (typeof REPORT_TARGET_TYPES)[number]

/** In the order in which the report dialog offers them. */
export const REPORT_REASONS = [
  'CHILD_SAFETY',
  'SPAM',
  'HARASSMENT',
  'HATE',
  'THREAT',
  'NSFW',
  'IMPERSONATION',
  'SELF_HARM',
  'COPYRIGHT',
  'OTHER',
] as const
export type ReportReason = (typeof REPORT_REASONS)[number]

/** Whether only the platform's own team handles such reports, wherever they come from. */
export const isPlatformOnlyReason = (reason: ReportReason): boolean => reason === 'CHILD_SAFETY'

export const REPORT_STATUSES = ['OPEN', 'REVIEWING', 'ACTIONED', 'DISMISSED'] as const
export type ReportStatus = (typeof REPORT_STATUSES)[number]

/** Mildest first; the platform decides. */
export const REPORT_SEVERITIES = ['low', 'medium', 'high', 'critical'] as const
export type ReportSeverity = (typeof REPORT_SEVERITIES)[number]

/** The target as it was when it was reported; only the parts that apply. */
export interface ReportSnapshot {
  message?: {
    channelId: Snowflake
    channelName: string | null
    content: string
    createdAt: IsoTime
    editedAt: IsoTime | null
    attachments: { id: Snowflake; filename: string; contentType: string; url: string | null }[]
    /** How many there were. */
    embeds: number
  }
  /** Identifiers of webhooks begin with `webhook:`. */
  author?: { id: string; displayName: string; username: string; avatarUrl: string | null }
  user?: {
    id: Snowflake
    displayName: string
    username: string
    avatarUrl: string | null
    bio: string | null
    createdAt: IsoTime
  }
  member?: { nickname: string | null; joinedAt: IsoTime; roleIds: Snowflake[] }
  community?: {
    id: Snowflake
    name: string
    memberCount: number
    description: string | null
    ownerId: Snowflake
  }
  cinema?: {
    title: string | null
    name: string | null
    sourceType: 'youtube' | 'local_file' | 'screen'
    youtubeId: string | null
    communityName: string | null
    channelName: string | null
    owner: { displayName: string } | null
    memberCount: number
  }
}

export interface Report {
  id: Snowflake
  /** The community whose queue holds it; absent for the platform's own queue. */
  communityId?: Snowflake | null
  reporterId: Snowflake
  targetType: ReportTargetType
  targetId: Snowflake
  /** The person behind the target. */
  targetUserId?: Snowflake | null
  reason: ReportReason
  details: string
  severity: ReportSeverity
  status: ReportStatus
  assigneeId: Snowflake | null
  /** The note written when it was closed. */
  resolution: string | null
  resolvedAt: IsoTime | null
  snapshot: ReportSnapshot
  createdAt: IsoTime
}

/** Whether it still waits for a decision. */
export const isOpenReport = ({ status }: Pick<Report, 'status'>): boolean => status === 'OPEN' || status === 'REVIEWING'

/** A report that is sent alone, together with the people whom it names. */
export type ReportWithUsers = Report & { users?: Record<Snowflake, User> }

/** Newest first. */
export interface ReportPage {
  reports: Report[]
  /** Whom the reports of the page name. */
  users: User[]
  /** Where the following page begins; nothing on the last one. */
  next?: Snowflake | null
}

/** Where a report has landed. */
export interface ReportReceipt {
  id: Snowflake
  /** The reporter's earlier report of the same thing is still open, and no new one was made. */
  existing: boolean
  queue: 'community' | 'platform'
}

// ── Cases ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** What moderators can do. */
export const MODERATION_ACTIONS = ['WARN', 'TIMEOUT', 'UNTIMEOUT', 'KICK', 'BAN', 'NOTE', 'DELETE_MESSAGE'] as const
export type ModerationAction = (typeof MODERATION_ACTIONS)[number]

/** The kinds of cases that are recorded; bans are lifted elsewhere. */
export const MODERATION_CASE_TYPES = [
  'WARN',
  'TIMEOUT',
  'UNTIMEOUT',
  'KICK',
  'BAN',
  'UNBAN',
  'MESSAGE_DELETE',
  'NOTE',
] as const
export type ModerationCaseType = (typeof MODERATION_CASE_TYPES)[number]

/** What each action needs; the others are open to everybody who moderates. */
export const ACTION_PERMISSIONS: Partial<Record<ModerationAction, PermissionName>> = {
  TIMEOUT: 'MODERATE_MEMBERS',
  UNTIMEOUT: 'MODERATE_MEMBERS',
  KICK: 'KICK_MEMBERS',
  BAN: 'BAN_MEMBERS',
  DELETE_MESSAGE: 'MANAGE_MESSAGES',
}

/** The moderator in cases that a rule made by itself. */
export const AUTOMOD_MODERATOR_ID: Snowflake = '0'

export interface ModerationCase {
  id: Snowflake
  communityId: Snowflake
  targetUserId: Snowflake
  type: ModerationCaseType
  reason: string
  /** For timeouts. */
  durationSec?: number | null
  moderatorId: Snowflake
  moderator?: User | null
  target?: User | null
  /** The reports that it closed. */
  reportIds: Snowflake[]
  createdAt: IsoTime
}

/** How many cases of each kind somebody has. */
export interface CaseCounts {
  warnings: number
  timeouts: number
  kicks: number
  bans: number
  notes: number
  messageDeletes: number
}

/** What was lifted again is not counted. */
export const CASE_COUNT_KEYS: Partial<Record<ModerationCaseType, keyof CaseCounts>> = {
  WARN: 'warnings',
  TIMEOUT: 'timeouts',
  KICK: 'kicks',
  BAN: 'bans',
  NOTE: 'notes',
  MESSAGE_DELETE: 'messageDeletes',
}

/** The newest cases that a record brings. */
export const RECORD_CASES_MAX = 50

// ── What moderators read ────────────────────────────────────────────────────────────────────────────────────────────

/** One person as the moderators of one community know them. */
export interface ModerationUserRecord {
  user: User
  /** Null when they are no member. */
  member: {
    nickname: string | null
    roleIds: Snowflake[]
    joinedAt: IsoTime
    timeoutUntil: IsoTime | null
  } | null
  ban: { reason: string | null } | null
  accountCreatedAt: IsoTime
  /** Reports about them in this community that nobody has closed. */
  openReports: number
  counts: CaseCounts
  /** Newest first. */
  cases: ModerationCase[]
}

export interface ReportContext {
  report: Report
  reporter?: User | null
  /** For a reported message. */
  channel: { id: Snowflake; name: string } | null
  /**
   * The reported message among its neighbours, oldest first; deleted ones stay as tombstones. Empty when the reader may not
   * read the channel.
   */
  messages: ServerMessage[]
  /** The person behind the target. */
  user: ModerationUserRecord | null
}

export interface ModerationSummary {
  /** `open` counts those in review as well. */
  reports: { open: number; reviewing: number; bySeverity: Record<ReportSeverity, number> }
  /** Newest first. */
  recentActions: ModerationCase[]
  timeouts: { active: number; members: { user: User; until: IsoTime }[] }
  bans: { total: number; last7d: number }
  automod: {
    actions7d: number
    blocked7d: number
    alerts7d: number
    timeouts7d: number
    rules: number
    enabledRules: number
  }
  /** The busiest of the last 30 days first. */
  moderators: { moderatorId: Snowflake; user: User | null; actions: number }[]
  raid: { threshold: number; autoPause: boolean; joinsLastMinute: number; invitesPausedUntil: IsoTime | null }
}
