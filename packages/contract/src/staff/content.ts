/** What people have written and shown, as the platform's staff look into it. */
import type { ChannelType, IsoTime, Snowflake } from '../records'
import type { StaffPage, StaffPerson } from './governance'

export const CONTENT_KINDS = ['messages', 'attachments', 'communities', 'profiles'] as const
export type ContentKind = (typeof CONTENT_KINDS)[number]

export const PROFILE_CLEAR_FIELDS = ['displayName', 'bio', 'pronouns', 'status', 'avatar', 'banner'] as const
export type ProfileClearField = (typeof PROFILE_CLEAR_FIELDS)[number]

export const COMMUNITY_CLEAR_FIELDS = ['description', 'icon', 'banner'] as const
export type CommunityClearField = (typeof COMMUNITY_CLEAR_FIELDS)[number]

/** Where something was said. Conversations belong to no community. */
export interface ContentPlace {
  communityId?: Snowflake | null
  communityName?: string | null
  channelId: Snowflake
  channelName?: string | null
  channelType: ChannelType
}

export interface ContentMessage {
  id: Snowflake
  place: ContentPlace
  /** Null for webhooks, which have no username. */
  author: StaffPerson | null
  createdAt: IsoTime
  editedAt: IsoTime | null
  /** The message was deleted; only its place is still known. */
  deleted: boolean
  content: string
  /** What the text mentions, by identifier, as far as the platform names it: usernames, roles and channels. */
  names?: Readonly<Record<Snowflake, string>>
  attachments: { id: Snowflake; filename: string }[]
}

export interface ContentFile {
  id: Snowflake
  /** Absent for pictures of profiles and communities, which were not sent in any channel. */
  place?: ContentPlace
  filename: string
  contentType: string
  size: number
  createdAt: IsoTime
  uploader: StaffPerson
  url?: string | null
}

export interface ContentCommunity {
  id: Snowflake
  name: string
  suspended: boolean
  memberCount: number
  createdAt: IsoTime
  description: string
  owner: StaffPerson
}

export interface ContentProfile {
  user: StaffPerson
  /** The line that the person set for themselves. */
  status: string
  bio: string
  pronouns: string
  createdAt: IsoTime
}

interface ContentItems {
  messages: ContentMessage
  attachments: ContentFile
  communities: ContentCommunity
  profiles: ContentProfile
}

/** GET /staff/content/search */
export type ContentSearchPage = { [Kind in ContentKind]: { kind: Kind } & StaffPage<ContentItems[Kind]> }[ContentKind]

/** GET /staff/content/messages/:id */
export interface ContentContext {
  place: ContentPlace
  messages: ContentMessage[]
}

/** How many messages before and after the one that was asked for. */
export const CONTEXT_WINDOW = 20

// ── Private conversations ───────────────────────────────────────────────────────────────────────────────────────────

/** The same for a private conversation that was opened with a grant. */
export const GRANT_WINDOW = 50
export const GRANT_LIFETIME_MS = 3_600_000

/** Whether the people were told afterwards. */
export const GRANT_NOTICES = ['informed', 'withheld'] as const
export type GrantNotice = (typeof GRANT_NOTICES)[number]

export type GrantStatus = 'PENDING' | 'ACTIVE' | 'EXPIRED' | 'CLOSED' | 'REJECTED'

/** Permission to read a part of a private conversation, for one person and one hour. */
export interface ContentAccessGrant {
  id: Snowflake
  status: GrantStatus
  place: ContentPlace
  participants: StaffPerson[]
  reason: string
  reportId: Snowflake | null
  /** The number of an official request. */
  legalReference: string | null
  requestedBy: StaffPerson
  createdAt: IsoTime
  activatedAt: IsoTime | null
  expiresAt: IsoTime | null
  /** The message in the middle. */
  anchorId: Snowflake
  /** The viewer may open it now. */
  canView: boolean
  notice: GrantNotice | null
}

/** A conversation that an account takes part in, without any of its messages. */
export interface PrivateConversation {
  channelId: Snowflake
  type: 'DM' | 'GROUP_DM'
  name?: string | null
  participants: StaffPerson[]
  lastMessageAt: IsoTime | null
}
