/** Everything the local platform knows, in memory: plain records in maps, and the look-ups that every family needs. */

import type {
  Board,
  BoardCard,
  BoardLabel,
  BoardList,
  CardComment,
  CardHistoryEntry,
  ChecklistItem,
} from '@kelva/contract/boards'
import type { FileFingerprint, Playback, ReadyState, Salon, SalonSource } from '@kelva/contract/cinema'
import type { AuditLogEntry, CommunityDetail } from '@kelva/contract/communities'
import type { ConnectionProvider } from '@kelva/contract/connections'
import type { EquippedCosmetics } from '@kelva/contract/cosmetics'
import type { AutoModExecution, AutoModRule, ModerationCase, Report } from '@kelva/contract/moderation'
import type {
  Attachment,
  Channel,
  Community,
  CustomStatus,
  Emoji,
  IsoTime,
  MessageEmbed,
  NotificationSetting,
  PresenceActivity,
  PresenceStatus,
  PrivateCall,
  ReadState,
  RecordingMode,
  RecordingStatus,
  RelationshipType,
  Role,
  ScheduledEvent,
  ServerMessage,
  Snowflake,
  User,
  UserNotification,
  VoiceState,
} from '@kelva/contract/records'
import { compareIdStrings, snowflakeFromTime } from '@kelva/contract/snowflake'
import type { CommunityCategory } from '@kelva/contract/tables'
import type { UserSettings } from '@kelva/contract/userSettings'
import { toCode } from '@kelva/shared/folding'
import { ArenaState } from './arena/state'
import { EconomyState } from './economy/state'
import { StaffState } from './staff/state'

export interface Account {
  /** What everybody may see. */
  user: User
  email: string
  emailVerified: boolean
  passwordHash: string
  /** Unused backup codes while two-step sign-in is on. */
  backupCodes: Set<string> | null
  /** Shared with the person's authenticator app. */
  authenticatorKey: string | null
  /** Devices that need no approval; null while the account asks for none. */
  devices: Set<string> | null
  deactivatedAt: IsoTime | null
  deletionScheduledAt: IsoTime | null
  suspension: Suspension | null
  /** Set once the account is erased; only what others need to see of it is left. */
  erasedAt: IsoTime | null
  /** Null for people from before it was asked for. */
  birthDate: { year: number; month: number } | null
  /** By the staff, which happens once at most. */
  birthDateCorrectedAt: IsoTime | null
  /** Too young, by the date of birth that was given. */
  ageBlock: { deleteAt: IsoTime } | null
  failedSignIns: number
  /** Only the last two digits of the verified number are kept. */
  phone: { hint: string; digest: string; verifiedAt: IsoTime } | null
  ageCheck: { digest: string; verifiedAt: IsoTime } | null
  /** The staff have shut the person out of the arena, until this time or for good. */
  arenaRestriction: { until: number | null } | null
  connections: Map<ConnectionProvider, ConnectionState>
  settings: UserSettings
  /** The status the person chose; what others see also depends on their sessions. */
  status: PresenceStatus
  /** None of the person's sessions has seen input lately. */
  idle: boolean
  customStatus: CustomStatus | null
  activities: PresenceActivity[]
  /** Residents of the sample world look signed in although nobody is. */
  resident: boolean
  relations: Map<Snowflake, { type: RelationshipType; since: IsoTime }>
  closedConversations: Set<Snowflake>
  readStates: Map<Snowflake, ReadState>
  notificationSettings: Map<string, NotificationSetting>
  /** Oldest first. */
  notifications: UserNotification[]
  saved: Map<Snowflake, { channelId: Snowflake; note: string | null; savedAt: IsoTime }>
  notes: Map<Snowflake, string>
  /** In the order in which the profile shows it. */
  gallery: GalleryPicture[]
  cosmetics: EquippedCosmetics | null
  hiddenChannels: Set<Snowflake>
  communityPrivacy: Map<Snowflake, { allowDms: boolean | null; allowFriendRequests: boolean | null }>
  pushDevices: { id: Snowflake; endpoint: string; deviceName: string; lastUsedAt: IsoTime; signInId: string }[]
  dataExport: { requestedAt: number; key: string } | null
}

export interface Suspension {
  since: IsoTime
  /** Null for good. */
  until: IsoTime | null
  /** The person reads it too. */
  reason: string
}

export interface ConnectionState {
  handle: string
  url: string | null
  showOnProfile: boolean
  verified: boolean
}

export interface GalleryPicture {
  id: Snowflake
  url: string | null
  /** The generated picture of the sample world. */
  art: string | null
  width: number | null
  height: number | null
}

export interface Membership {
  userId: Snowflake
  roleIds: Snowflake[]
  nickname: string | null
  timeoutUntil: IsoTime | null
  pending: boolean
  joinedAt: IsoTime
  /** Ends when the person disconnects without a role; until their first connection since, it waits for that. */
  temporary?: 'awaited' | 'connected'
}

type PerViewer = 'member' | 'memberCount' | 'onlineCount' | 'roles' | 'channels' | 'voiceStates' | 'recordings'

export interface EmojiState extends Emoji {
  creatorId: Snowflake
  createdAt: IsoTime
}

type CommunityTexts = 'description' | 'longDescription' | 'category'

export interface CommunityState extends Omit<Community & CommunityDetail, PerViewer | CommunityTexts | 'emojis'> {
  emojis: EmojiState[]
  description: string
  longDescription: string
  category: CommunityCategory
  verificationLevel: number
  explicitContentFilter: number
  /** The platform's staff have taken it off Discover. */
  discoveryBlocked: boolean
  safety: {
    dmSpamFilter: boolean
    raidJoinThreshold: number
    raidAutoPause: boolean
    invitesPausedUntil: IsoTime | null
    /** When people came, of the last minute. */
    joins: number[]
    lastAlertAt: number
  }
  welcomeText: string
  layout: {
    sections: { id: string; visible: boolean }[]
    featuredChannelIds: Snowflake[]
    bannerFocus: { x: number; y: number }
  }
  createdAt: IsoTime
  roles: Map<Snowflake, Role>
  members: Map<Snowflake, Membership>
  bans: Map<Snowflake, { reason: string | null; createdAt: IsoTime; actorId: Snowflake }>
  audit: AuditLogEntry[]
  /** In the order of their creation. */
  automodRules: Map<Snowflake, AutoModRule>
  /** Oldest first. */
  automodExecutions: AutoModExecution[]
  /** Members who exist as a number only, so that a large community looks large. */
  crowd: { members: number; online: number }
}

export interface ChannelState extends Channel {
  communityId: Snowflake
  forumRequireTag?: boolean
  defaultSortOrder?: string | null
  defaultLayout?: string | null
}

export interface WebhookState {
  id: Snowflake
  communityId: Snowflake
  /** Where it writes. */
  channelId: Snowflake
  name: string
  avatarUrl: string | null
  creatorId: Snowflake
  createdAt: IsoTime
  /** Part of its address: everybody who knows it may write. Null if it brings another channel's announcements. */
  token: string | null
  sourceId: Snowflake | null
}

export interface ThreadState {
  id: Snowflake
  type: 'THREAD_PUBLIC' | 'THREAD_PRIVATE'
  communityId: Snowflake
  parentId: Snowflake
  parentMessageId?: Snowflake
  ownerId: Snowflake
  name: string
  archived: boolean
  locked: boolean
  lastMessageId: Snowflake | null
  rateLimitPerUser: number
  appliedTags: Snowflake[]
  members: Map<Snowflake, { muted: boolean }>
}

export interface ConversationState {
  id: Snowflake
  type: 'DM' | 'GROUP_DM'
  memberIds: Snowflake[]
  name: string | null
  iconUrl: string | null
  ownerId: Snowflake | null
  lastMessageId: Snowflake | null
  /** `TEAM` for the room of a team that the arena has put together. */
  arena?: 'TEAM'
  /** Can still be read, but nobody writes there any more. */
  isClosed?: boolean
}

export interface PollState {
  question: string
  options: { id: number; text: string; emoji: string | null }[]
  votes: Map<Snowflake, number[]>
  allowMultiselect: boolean
  expiresAt: IsoTime | null
  ended: boolean
}

type MessageViewFields = 'author' | 'reference' | 'reactions' | 'poll' | 'thread' | 'saved' | 'attachments' | 'deleted'

export interface MessageState extends Omit<ServerMessage, MessageViewFields> {
  authorId: Snowflake | null
  replyTo: Snowflake | null
  attachmentIds: Snowflake[]
  embeds: MessageEmbed[]
  /** User identifiers by emoji, in the order of reacting. */
  reactions: Map<string, Snowflake[]>
  poll: PollState | null
  threadId: Snowflake | null
  /** Everyone the message notifies. */
  notified: Snowflake[]
}

/** A message that somebody took away, for those who look into what was said. */
export interface DeletedMessage {
  message: MessageState
  by: Snowflake | null
  at: IsoTime
}

export type CaseState = Omit<ModerationCase, 'moderator' | 'target'>

export interface AttachmentState extends Attachment {
  ownerId: Snowflake
  purpose: string
  /** Part of the upload and download addresses; everybody who knows it may use them. */
  key: string
  bytes: Uint8Array | null
  /** The message or the card that holds it. */
  messageId: Snowflake | null
}

export interface InviteState {
  code: string
  channelId: Snowflake
  communityId: Snowflake
  inviterId: Snowflake
  maxAgeSec: number
  maxUses: number
  temporary: boolean
  uses: number
  createdAt: IsoTime
  expiresAt: IsoTime | null
}

type EventViewFields = 'channel' | 'interestedCount' | 'interestedSample' | 'creator' | 'community' | 'me'

export interface EventState extends Omit<ScheduledEvent, EventViewFields> {
  creatorId: Snowflake
  interested: Set<Snowflake>
}

export interface BoardState extends Omit<Board, 'canEdit' | 'canManage'> {
  /** From left to right. */
  lists: BoardList[]
  labels: BoardLabel[]
  cards: Map<Snowflake, CardState>
}

type CardCounts = 'checklist' | 'comments' | 'attachments' | 'hasDescription'

export interface CardState extends Omit<BoardCard, CardCounts> {
  description: string
  checklistItems: ChecklistItem[]
  /** Newest first, and so is the history. */
  commentList: CardComment[]
  activity: CardHistoryEntry[]
  files: { attachmentId: Snowflake; createdAt: IsoTime }[]
  /** Which reminder its assignees have had for this due date. */
  reminded: 'none' | 'soon' | 'overdue'
}

export interface RecordingState {
  id: Snowflake
  channelId: Snowflake
  communityId: Snowflake
  /** Stored, since the channel may be renamed or deleted. */
  channelName: string
  mode: RecordingMode
  status: RecordingStatus
  startedAt: IsoTime
  startedBy: Snowflake
  durationMs: number | null
  size: number | null
  expiresAt: IsoTime | null
  stopReason: 'manual' | 'empty' | 'limit' | 'channel' | 'egress' | null
  /** The path of the file. */
  path: string | null
}

export interface SalonMemberState {
  userId: Snowflake
  readyState: ReadyState
  fingerprint: FileFingerprint | null
  match: 'same_file' | 'match' | 'mismatch' | null
  subtitleLabel: string | null
  /** Waits for the film to load. */
  isBuffering: boolean
  driftMs: number | null
  /** When the page last sent something; infinite for simulated people. */
  seenAt: number
}

export interface SalonState extends Omit<Salon, 'owner' | 'pollMessageId'> {
  ownerId: Snowflake
  eventId: Snowflake | null
  openedAt: number
  playback: Playback
  members: Map<Snowflake, SalonMemberState>
  /** How long each has watched, those who have left since included. */
  watchedMs: Map<Snowflake, number>
  /** Who asked for a pause, and when. */
  pauseRequests: Map<Snowflake, number>
  emptySince: number | null
  /** How long the film has run since the last break. */
  sinceBreakMs: number
  figures: SalonFigures
}

/** What the staff get to know of a salon. */
export interface SalonFigures {
  /** How far each player was off the film when it last reported. */
  driftMs: Map<Snowflake, number>
  /** How often the film stopped for somebody who had to load it. */
  bufferPauses: number
  /** People there when the breaks began, and when they ended. */
  beforeBreak: number
  afterBreak: number
}

/** A film that people of one conversation or channel watched together. */
export interface WatchedState {
  id: Snowflake
  channelId: Snowflake
  title: string | null
  sourceType: SalonSource
  watchedAt: IsoTime
  watchedSeconds: number
  noteIds: Snowflake[]
  memberIds: Snowflake[]
  /** Who has taken it out of their list. */
  hiddenFor: Set<Snowflake>
}

export class World {
  readonly economy = new EconomyState((at) => this.newId(at))
  readonly staff = new StaffState()
  readonly accounts = new Map<Snowflake, Account>()
  readonly communities = new Map<Snowflake, CommunityState>()
  readonly channels = new Map<Snowflake, ChannelState>()
  readonly threads = new Map<Snowflake, ThreadState>()
  readonly conversations = new Map<Snowflake, ConversationState>()
  /** Messages by channel, oldest first. */
  readonly messages = new Map<Snowflake, MessageState[]>()
  readonly attachments = new Map<Snowflake, AttachmentState>()
  readonly invites = new Map<string, InviteState>()
  readonly webhooks = new Map<Snowflake, WebhookState>()
  readonly events = new Map<Snowflake, EventState>()
  readonly boards = new Map<Snowflake, BoardState>()
  /** Who is in which voice channel or call, by user. */
  readonly voice = new Map<Snowflake, VoiceState>()
  readonly calls = new Map<Snowflake, PrivateCall>()
  /** For voice channels, oldest first. */
  readonly recordings = new Map<Snowflake, RecordingState>()
  /** Ended salons are kept, so that their pages can say that they are over. */
  readonly salons = new Map<Snowflake, SalonState>()
  /** Oldest first. */
  readonly watched: WatchedState[] = []
  /** Oldest first. */
  readonly reports = new Map<Snowflake, Report>()
  /** Oldest first. */
  readonly cases = new Map<Snowflake, CaseState>()
  /** By channel. */
  readonly deletedMessages = new Map<Snowflake, DeletedMessage[]>()
  readonly arena = new ArenaState()
  /** Where the platform listens; the addresses of files begin with it. */
  origin = ''
  private counter = 0

  constructor(readonly now: () => number) {}

  /** A new identifier; later ones of the same moment order after earlier ones. */
  newId(at = this.now()): Snowflake {
    this.counter = (this.counter + 1) & 0x3fffff
    return String(snowflakeFromTime(at) + BigInt(this.counter))
  }

  iso(at = this.now()): IsoTime {
    return new Date(at).toISOString()
  }

  accountByName(name: string): Account | undefined {
    const wanted = toCode(name.trim())
    return [...this.accounts.values()].find((account) => account.user.username === wanted || account.email === wanted)
  }

  communityBySlug(slug: string): CommunityState | undefined {
    return this.communities.get(slug) ?? [...this.communities.values()].find((community) => community.slug === slug)
  }

  communitiesOf(userId: Snowflake): CommunityState[] {
    return [...this.communities.values()].filter((community) => community.members.has(userId))
  }

  conversationsOf(userId: Snowflake): ConversationState[] {
    return [...this.conversations.values()].filter((conversation) => conversation.memberIds.includes(userId))
  }

  /** In the order of the sidebar. */
  channelsOf(communityId: Snowflake): ChannelState[] {
    return [...this.channels.values()]
      .filter((channel) => channel.communityId === communityId)
      .sort((a, b) => a.position - b.position || compareIdStrings(a.id, b.id))
  }

  messagesOf(channelId: Snowflake): MessageState[] {
    const known = this.messages.get(channelId)
    if (known) return known
    const list: MessageState[] = []
    this.messages.set(channelId, list)
    return list
  }

  /** The webhooks that bring a channel's announcements to other channels. */
  followersOf(channelId: Snowflake): WebhookState[] {
    return [...this.webhooks.values()].filter(({ sourceId }) => sourceId === channelId)
  }

  findMessage(messageId: Snowflake): MessageState | undefined {
    for (const list of this.messages.values()) {
      const found = list.find((message) => message.id === messageId)
      if (found) return found
    }
  }

  friends(a: Snowflake, b: Snowflake): boolean {
    return this.accounts.get(a)?.relations.get(b)?.type === 'FRIEND'
  }

  sharedCommunities(a: Snowflake, b: Snowflake): CommunityState[] {
    return this.communitiesOf(a).filter((community) => community.members.has(b))
  }

  friendIds(userId: Snowflake): Snowflake[] {
    const relations = this.accounts.get(userId)?.relations ?? new Map()
    return [...relations].filter(([, relation]) => relation.type === 'FRIEND').map(([id]) => id)
  }
}
