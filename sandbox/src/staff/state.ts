/** What the platform's own staff leave behind: settings, requests to a second person, and the log of it all. */

import type { IsoTime, Snowflake } from '@kelva/contract/records'
import type { Announcement } from '@kelva/contract/staff/announcements'
import type { StaffNoteTarget } from '@kelva/contract/staff/choices'
import type {
  ApprovalAction,
  ApprovalStatus,
  StaffAuditAction,
  StaffAuditTarget,
} from '@kelva/contract/staff/governance'
import type { ContactMessage, FeedbackItem, HelpVoteTally } from '@kelva/contract/staff/inboxes'
import type { IntegrationProvider } from '@kelva/contract/staff/integrations'
import type { StaffRole } from '@kelva/contract/staff/roles'
import { SETTING_DEFAULTS, type SettingKey, type SettingValues } from '@kelva/contract/staff/settings'
import type { CommunityState } from '../state'
import type { GrantState } from './grants'
import type { IntegrationState } from './integrations'
import type { HoldState, PrivacyRequestState } from './privacy'

export interface Target {
  type: StaffAuditTarget
  id: string
  label?: string | null
}

/** The fields that the chain of hashes covers. */
export interface AuditRecord {
  seq: number
  action: StaffAuditAction
  target: Target | null
  /** Null for the platform itself. */
  actorId: Snowflake | null
  actorRole: StaffRole | null
  reason: string | null
  details: Record<string, unknown>
  createdAt: IsoTime
}

export interface ApprovalState {
  id: Snowflake
  action: ApprovalAction
  target: Target
  payload: Record<string, unknown>
  status: ApprovalStatus
  solo: boolean
  reason: string
  requestedBy: Snowflake
  decidedBy: Snowflake | null
  decisionNote: string | null
  createdAt: number
  /** Whom it concerns beside its target: they cannot decide about it. */
  about?: readonly Snowflake[]
  /** Makes the change that was asked for. */
  carryOut: () => void
  /** Called when the change will never be made. */
  dropped?: () => void
}

export interface AnnouncementState extends Omit<Announcement, 'createdBy'> {
  createdBy: Snowflake
  /** Who has yet to receive it while it is being sent. */
  waiting: Snowflake[]
}

export interface NoteState {
  id: Snowflake
  targetType: StaffNoteTarget
  targetId: Snowflake
  authorId: Snowflake
  createdAt: IsoTime
  body: string
}

export interface FeedbackState extends Omit<FeedbackItem, 'attachment' | 'user'> {
  attachmentId: Snowflake | null
  userId: Snowflake
}

export interface ContactState extends Omit<ContactMessage, 'handledBy'> {
  handledBy: Snowflake | null
}

/** For one day. Nobody stores who has voted. */
export interface HelpVotesState extends HelpVoteTally {
  day: IsoTime
}

export class StaffState {
  readonly stored = new Map<SettingKey, { value: unknown; updatedAt: IsoTime; updatedBy: Snowflake }>()
  /** Oldest first; each hash includes the one before it. */
  readonly audit: (AuditRecord & { hash: string })[] = []
  /** Oldest first. */
  readonly approvals = new Map<Snowflake, ApprovalState>()
  /** Oldest first. */
  readonly notes = new Map<Snowflake, NoteState>()
  /** Oldest first. */
  readonly announcements = new Map<Snowflake, AnnouncementState>()

  readonly integrations = new Map<IntegrationProvider, IntegrationState>()

  /** Kept only here: they are no longer among the world's communities. */
  readonly suspendedCommunities = new Map<Snowflake, { community: CommunityState; reason: string; since: IsoTime }>()
  /** Oldest first, and so are the two below. */
  readonly grants = new Map<Snowflake, GrantState>()
  readonly privacyRequests = new Map<Snowflake, PrivacyRequestState>()
  readonly holds = new Map<Snowflake, HoldState>()
  /** The number of messages that the platform's own list has blocked on each day. */
  readonly blockedOn = new Map<string, number>()

  /** From within the application; oldest first. */
  readonly feedback = new Map<Snowflake, FeedbackState>()
  /** From the form of the public site; oldest first. */
  readonly contact = new Map<Snowflake, ContactState>()
  readonly helpVotes: HelpVotesState[] = []

  /** By community. An entry stays after the ban is lifted, since reports are counted again from then on. */
  readonly salonBans = new Map<Snowflake, { since: IsoTime; reason: string | null; liftedAt: IsoTime | null }>()

  setting<Key extends SettingKey>(key: Key): SettingValues[Key] {
    return (this.stored.get(key)?.value as SettingValues[Key] | undefined) ?? SETTING_DEFAULTS[key]
  }
}
