/** Accounts and communities as the staff see them, and the notes that they leave on them for each other. */
import type { IsoTime, LocaleCode, Snowflake, User } from '../records'
import type { UserState } from './choices'
import type { ApprovalRequest, StaffPerson } from './governance'
import type { StaffRole } from './roles'

/** A row of GET /staff/users */
export interface StaffUserRow {
  user: StaffPerson
  emailMasked: string | null
  staffRole: StaffRole | null
  state: UserState
  createdAt: IsoTime
}

/** GET /staff/users/:id */
export interface StaffUserDetail extends StaffUserRow {
  user: StaffPerson & Pick<User, 'flags'>
  locale: LocaleCode
  emailVerified: boolean
  phoneVerified: boolean
  twoFactorEnabled: boolean
  /** Null without a date of birth. */
  minor: boolean | null
  ageVerifiedAt: IsoTime | null
  /** A date of birth is corrected once at most. */
  birthDateCorrectedAt: IsoTime | null
  premiumTier: string | null
  sessions: { active: number; lastActiveAt: IsoTime | null; platforms: string[] }
  reportsAbout: { total: number; open: number }
  reportsFiled: number
  moderationCases: number
  memberships: number
  ownedCommunities: (StaffCommunityBrief & { suspended: boolean })[]
  /** Null for a suspension without an end too. */
  suspendedUntil: IsoTime | null
  suspensionReason: string | null
  deactivatedAt: IsoTime | null
  deletionScheduledAt: IsoTime | null
  legalHold: { reference: string } | null
  ageBlock: { deleteAt: IsoTime } | null
  pendingApproval: ApprovalRequest | null
}

export interface StaffCommunityBrief {
  id: Snowflake
  name: string
  iconUrl: string | null
  iconArt: string | null
  memberCount: number
}

interface CommunityStanding {
  suspended: boolean
  verified: boolean
  /** Listed on Discover. */
  discoverable: boolean
  /** The staff have taken it off Discover. */
  discoveryBlocked: boolean
}

/** A row of GET /staff/communities */
export interface StaffCommunityRow extends StaffCommunityBrief, CommunityStanding {
  slug: string
  owner: StaffPerson | null
  createdAt: IsoTime
}

/** GET /staff/communities/:id */
export interface StaffCommunityDetail extends StaffCommunityRow {
  description: string | null
  suspendedReason: string | null
  pendingApproval: ApprovalRequest | null
  channels: number
  roles: number
  category: string
  preferredLocale: string
  reports: { platformTotal: number; platformOpen: number; communityOpen: number }
  /** Entries of its own log, the newest first. */
  recentAudit: { id: Snowflake; actor: StaffPerson | null; action: string; createdAt: IsoTime }[]
}

/** PATCH /staff/communities/:id */
export type CommunityChange = { verified: boolean } | { discoveryBlocked: boolean }

/** An item of GET /staff/notes */
export interface StaffNote {
  id: Snowflake
  /** Null for the platform itself. */
  author: StaffPerson | null
  createdAt: IsoTime
  body: string
  /** Whether the viewer may. */
  canDelete: boolean
}
