/** What people may ask about their data, and the accounts whose data an authority wants kept. */
import type { IsoTime, Snowflake } from '../records'
import type { PrivacyChannel, PrivacyRequestKind, PrivacyRequestStatus } from './choices'
import type { ApprovalRequest, StaffPage, StaffPerson } from './governance'

/** The law gives this long for an answer, from the day on which the request arrived. */
export const PRIVACY_DEADLINE_DAYS = 30

export interface PrivacyRequest {
  id: Snowflake
  kind: PrivacyRequestKind
  channel: PrivacyChannel
  status: PrivacyRequestStatus
  requesterName: string
  requesterEmail: string
  /** The account that it is about, where there is one. */
  user: StaffPerson | null
  details: string
  resolution: string | null
  receivedAt: IsoTime
  dueAt: IsoTime
  closedAt: IsoTime | null
  handledBy: StaffPerson | null
}

/** GET /staff/privacy/requests */
export interface PrivacyRequestPage extends StaffPage<PrivacyRequest> {
  counts: { open: number; overdue: number }
}

/** While one is active, the account's data stays, also when its owner has asked for the deletion. */
export interface LegalHold {
  id: Snowflake
  user: StaffPerson
  /** The number of the official letter or case. */
  reference: string
  reason: string
  createdBy: StaffPerson | null
  createdAt: IsoTime
  /** When the owner asked for the deletion that the hold now prevents. */
  deletionScheduledAt: IsoTime | null
  /** The release that waits for a second person. */
  pendingApproval: ApprovalRequest | null
  releasedBy?: StaffPerson | null
  releasedAt?: IsoTime | null
}

/** GET /staff/privacy/holds */
export interface LegalHolds {
  active: LegalHold[]
  released: LegalHold[]
}
