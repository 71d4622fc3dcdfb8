/** What the REST interface answers about communities, beyond the records of the realtime store. */

import type {
  Attachment,
  ChannelType,
  IsoTime,
  LocaleCode,
  Member,
  MessageAuthor,
  Role,
  ScheduledEvent,
  Snowflake,
  User,
  VoiceState,
} from './records'
import type { CommunityCategory, CommunityTemplateKind, HomeSection } from './tables'

/** A community in lists and results; banner and counts may be missing. */
export interface CommunitySummary {
  id: Snowflake
  name: string
  iconUrl: string | null
  iconArt: string | null
  bannerUrl?: string | null
  bannerArt?: string | null
  verified: boolean
  memberCount?: number
  onlineCount?: number
}

export interface CommunityLink {
  label: string
  url: string
}

/** The whole community record that the settings edit. */
export interface CommunityDetail extends CommunitySummary {
  slug: string
  ownerId: Snowflake
  description: string | null
  longDescription: string | null
  tags: string[]
  category: CommunityCategory | null
  links: CommunityLink[]
  rulesChannelId: Snowflake | null
  systemChannelId: Snowflake | null
  /** Bits of `SYSTEM_CHANNEL_FLAGS`. */
  systemChannelFlags: number
  defaultNotifications: 'ALL' | 'MENTIONS'
  afkChannelId: Snowflake | null
  /** Seconds. */
  afkTimeout: number
  preferredLocale: LocaleCode
  discoverable: boolean
}

export interface RoleListEntry extends Role {
  memberCount: number
}

export type CommunityMember = Pick<Member, 'user' | 'nickname' | 'roleIds'> & Partial<Member>

export interface MemberPage {
  members: CommunityMember[]
  next?: string | null
}

export interface CommunityBan {
  user: User
  reason: string | null
  moderatorId: Snowflake
  createdAt: IsoTime
}

export interface Invite {
  code: string
  channelId?: Snowflake | null
  inviter?: User | null
  /** Seconds; 0 never expires. */
  maxAgeSec: number
  /** 0 is unlimited. */
  maxUses: number
  uses: number
  /** People who join through it leave the community when they disconnect, unless they got a role. */
  temporary: boolean
  expiresAt?: IsoTime | null
  /** The community lets nobody in at the moment. */
  paused?: boolean
}

/** What an invite's page shows before joining. */
export interface InvitePreview {
  community: {
    id: Snowflake
    name: string
    description: string | null
    iconUrl: string | null
    iconArt: string | null
    bannerUrl: string | null
    bannerArt: string | null
    verified: boolean
  }
  channel?: { name: string } | null
  inviter?: { displayName: string } | null
  memberCount: number
  onlineCount: number
  /** The signed-in user already belongs to the community. */
  member: boolean
  temporary: boolean
  expiresAt?: IsoTime | null
  mutualFriends: User[]
  /** May exceed the list. */
  mutualFriendsCount: number
}

export interface AuditLogEntry {
  id: Snowflake
  /** None for an action of the platform itself. */
  actorId?: Snowflake | null
  /** One of `AUDIT_ACTIONS`, or one that a newer server knows. */
  action: string
  targetType: string
  targetId?: Snowflake | null
  reason?: string | null
  changes: { key: string; old?: unknown; new?: unknown }[]
  createdAt: IsoTime
}

export interface AuditLogPage {
  entries: AuditLogEntry[]
  users: User[]
  next?: string | null
}

export interface CommunityTemplate {
  id: CommunityTemplateKind
  name: string
  description: string
  categories: {
    name: string
    channels: { name: string; type: ChannelType; private: boolean; readOnly: boolean }[]
  }[]
  roles: { name: string; color: string }[]
}

// ── The home page of a community ────────────────────────────────────────────────────────────────────────────────────

export interface HomeSectionState {
  id: HomeSection
  visible: boolean
}

/** The arrangement of a home page as its editor changes and saves it. */
export interface HomeLayout {
  sections: HomeSectionState[]
  featuredChannelIds: Snowflake[]
  welcomeText: string
  /** Focal point of the cover, each from 0 to 1. */
  bannerFocus: { x: number; y: number }
}

interface ChannelRef {
  id: Snowflake
  name: string
  type: ChannelType
}

export interface CommunityHome {
  community: Omit<CommunitySummary, 'memberCount' | 'onlineCount'> & {
    description?: string | null
    ownerId: Snowflake
    systemChannelId: Snowflake | null
  }
  member: { joinedAt: IsoTime }
  stats: { onlineCount: number; memberCount: number; newMembersThisWeek: number }
  layout: Omit<HomeLayout, 'welcomeText'>
  welcomeText: string
  featured: {
    channel: ChannelRef & { topic: string | null }
    mentionCount: number
    unreadCount: number
    latestMessage: { author: User | null; authorName: string | null; text: string } | null
  }[]
  announcement: {
    channel: Pick<ChannelRef, 'id' | 'name'>
    message: {
      id: Snowflake
      text: string
      createdAt: IsoTime
      author: MessageAuthor | null
      authorName: string | null
    }
    attachments: Attachment[]
  } | null
  popular: {
    thread: ChannelRef & { parentId: Snowflake }
    parent: ChannelRef | null
    owner: User | null
    weekMessageCount: number
    messageCount: number
  }[]
  voiceRooms: {
    channel: Pick<ChannelRef, 'id' | 'name'>
    participants: { user: User; state: Pick<VoiceState, 'selfStream'> }[]
  }[]
  upcomingEvent: ScheduledEvent | null
  media: {
    id: Snowflake
    url: string | null
    art: string | null
    filename: string
    width: number | null
    height: number | null
    channelId: Snowflake
  }[]
  newMembers: { user: User; nickname: string | null }[]
}
