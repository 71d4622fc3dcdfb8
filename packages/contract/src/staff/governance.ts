/** How the staff watch each other: what needs a second person, and what is written down. */
import type { IsoTime, Snowflake, User } from '../records'
import type { StaffRole } from './roles'

/** Somebody as the staff's records name them. */
export type StaffPerson = Pick<User, 'id' | 'username' | 'displayName' | 'avatarUrl' | 'avatarArt'>

// ── The audit log ───────────────────────────────────────────────────────────────────────────────────────────────────

export const STAFF_AUDIT_ACTIONS = [
  'STAFF_SUDO',
  'USER_EMAIL_VIEW',
  'USER_SUSPEND',
  'USER_UNSUSPEND',
  'USER_SESSIONS_REVOKE',
  'USER_BADGES_UPDATE',
  'USER_BIRTH_DATE_CORRECT',
  'COMMUNITY_UPDATE',
  'COMMUNITY_SUSPEND',
  'COMMUNITY_UNSUSPEND',
  'REPORT_VIEW',
  'REPORT_UPDATE',
  'FEEDBACK_UPDATE',
  'SETTING_UPDATE',
  'STAFF_ROLE_SET',
  'APPROVAL_REQUEST',
  'APPROVAL_APPROVE',
  'APPROVAL_REJECT',
  'APPROVAL_CANCEL',
  'APPROVAL_EXPIRE',
  'AUDIT_VERIFY',
  'MESSAGE_REMOVE',
  'ANNOUNCEMENT_SEND',
  'NOTE_ADD',
  'NOTE_DELETE',
  'EMAIL_TEST',
  'CONTACT_UPDATE',
  'PRIVACY_REQUEST_CREATE',
  'PRIVACY_REQUEST_UPDATE',
  'LEGAL_HOLD_PLACE',
  'LEGAL_HOLD_RELEASE',
  'DESKTOP_MIN_VERSION_SET',
  'ECONOMY_RULE_UPDATE',
  'RISK_FLAG_RESOLVE',
  'MARKET_ITEM_CREATE',
  'MARKET_ITEM_UPDATE',
  'ZEL_ADJUST',
  'ZEL_CLAWBACK',
  'QUEST_CREATE',
  'QUEST_UPDATE',
  'QUEST_VERIFY',
  'MARKET_PRICE_SYNC',
  'MARKET_REVIEW_APPROVE',
  'MARKET_REVIEW_REJECT',
  'MARKET_GAME_CREATE',
  'MARKET_GAME_UPDATE',
  'EPIN_STOCK_IMPORT',
  'EPIN_STOCK_VOID',
  'INTEGRATION_CREDENTIALS_SET',
  'INTEGRATION_CHANGE',
  'MARKET_SLIDE_CREATE',
  'MARKET_SLIDE_UPDATE',
  'MARKET_SLIDE_DELETE',
  'COMMUNITY_CINEMA_SUSPEND',
  'COMMUNITY_CINEMA_REINSTATE',
  'ARENA_GAME_CREATE',
  'ARENA_GAME_UPDATE',
  'ARENA_FLAG_RESOLVE',
  'ARENA_RATERS_VIEW',
  'ARENA_RESTRICT',
  'ARENA_UNRESTRICT',
  'CONTENT_SEARCH',
  'CONTENT_VIEW',
  'ATTACHMENT_REMOVE',
  'PROFILE_CONTENT_REMOVE',
  'COMMUNITY_CONTENT_REMOVE',
  'CONTENT_ACCESS_GRANT',
  'CONTENT_ACCESS_CLOSE',
  'CONTENT_NOTICE',
  'PAYMENT_REFUND',
  'PAYMENT_CANCEL',
  'PAYMENT_EXPORT',
] as const
export type StaffAuditAction = (typeof STAFF_AUDIT_ACTIONS)[number]

export const STAFF_AUDIT_TARGETS = [
  'USER',
  'COMMUNITY',
  'REPORT',
  'FEEDBACK',
  'SETTING',
  'APPROVAL',
  'AUDIT',
  'MESSAGE',
  'ANNOUNCEMENT',
  'NOTE',
  'CONTACT',
  'PRIVACY_REQUEST',
  'LEGAL_HOLD',
  'ECONOMY_RULE',
  'WALLET',
  'RISK_FLAG',
  'MARKET_ITEM',
  'QUEST',
  'LEDGER_ENTRY',
  'MARKET_ORDER',
  'MARKET_GAME',
  'INTEGRATION',
  'MARKET_SLIDE',
  'ARENA_GAME',
  'ARENA_FLAG',
  'ATTACHMENT',
  'CONTENT_GRANT',
] as const
export type StaffAuditTarget = (typeof STAFF_AUDIT_TARGETS)[number]

/** Never changed once written: each entry's hash holds that of the one before it. */
export interface AuditEntry {
  seq: number
  hash: string
  action: StaffAuditAction
  targetType: StaffAuditTarget | null
  targetId: string | null
  /** How the target was called then. */
  targetLabel: string | null
  /** Null for what the platform did by itself. */
  actor: StaffPerson | null
  actorRole: StaffRole | null
  reason: string | null
  /** `old` and `new` of a change; `solo` where one person approved their own request. */
  details: Record<string, unknown>
  createdAt: IsoTime
}

export interface AuditVerifyResult {
  ok: boolean
  /** Entries that are as they were written. */
  checked: number
  /** The first one that is not. */
  brokenAt?: number
}

// ── The two-person rule ─────────────────────────────────────────────────────────────────────────────────────────────

export const APPROVAL_ACTIONS = [
  'COMMUNITY_SUSPEND',
  'USER_SUSPEND_PERMANENT',
  'STAFF_ROLE_SET',
  'ANNOUNCEMENT_SEND',
  'DESKTOP_MIN_VERSION_SET',
  'LEGAL_HOLD_RELEASE',
  'ZEL_ADJUST',
  'ZEL_EPIN_ENABLE',
  'INTEGRATION_CHANGE',
  'SETTING_RELAX',
  'CONTENT_ACCESS',
] as const
export type ApprovalAction = (typeof APPROVAL_ACTIONS)[number]

export type ApprovalStatus = 'PENDING' | 'APPROVED' | 'REJECTED' | 'CANCELLED' | 'EXPIRED'

/** How long a second person has to decide. */
export const APPROVAL_LIFETIME_MS = 72 * 3_600_000

export interface ApprovalRequest {
  id: Snowflake
  action: ApprovalAction
  targetType: StaffAuditTarget
  /** For `SETTING_RELAX` the key of the setting. */
  targetId: string
  targetLabel: string | null
  /** What the action needs to be understood, such as `role`, `version` or `amount`. */
  payload: Record<string, unknown>
  status: ApprovalStatus
  /** One person approved their own request, as nobody else could. */
  solo: boolean
  /** The viewer asked for it, so their own approval would make it `solo`. */
  wouldBeSolo: boolean
  /** The viewer may decide now. */
  canApprove: boolean
  reason: string
  requestedBy: StaffPerson
  createdAt: IsoTime
  expiresAt: IsoTime
  decidedBy: StaffPerson | null
  decisionNote: string | null
}

/** A change that answers with one of these has not been made yet. */
export interface MaybeHeld {
  approval?: ApprovalRequest
}

// ── The team ────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface StaffMember {
  user: StaffPerson
  role: StaffRole
  mfaEnabled: boolean
  /** Null for somebody who has never been there. */
  lastActiveAt: IsoTime | null
}

export interface StaffTeam {
  members: StaffMember[]
  /** Changes of roles that wait for a second person. */
  pending: ApprovalRequest[]
}

/** Whether a change from one role to another, null being none, takes a second person. */
export const isRoleGuarded = (...roles: (StaffRole | null)[]) => roles.includes('OWNER') || roles.includes('ADMIN')

// ── Lists ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** A page of any of the staff's lists. */
export interface StaffPage<Item> {
  items: Item[]
  next: string | null
}
