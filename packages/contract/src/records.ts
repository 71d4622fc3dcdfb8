/**
 * The records in the form in which the server sends them and the stores keep them. Identifiers are `Snowflake` strings,
 * permission masks decimal strings, times ISO-8601 strings. Unused fields are not declared, but are kept.
 */

import type { StaffRole } from './staff/roles'
import type { NotificationListTab } from './tables'
import type { UserSettings } from './userSettings'

export type Snowflake = string
export type IsoTime = string
export type LocaleCode = 'tr' | 'en'

// ── People ──────────────────────────────────────────────────────────────────────────────────────────────────────────

/** A person as everybody may see them. */
export interface PublicUser {
  id: Snowflake
  username: string
  displayName: string
  avatarUrl: string | null
  avatarArt: string | null
  bannerUrl?: string | null
  bannerArt?: string | null
  accentColor?: string | null
  /** Bits of `UserFlags`. */
  flags?: number
  bot?: boolean
  /** The account is closed for now and appears in no list. */
  deactivated?: boolean
}

/** The additional fields are sent only in the signed-in user's own record. */
export interface User extends PublicUser {
  locale?: LocaleCode
  staffRole?: StaffRole | null
  bio?: string | null
  pronouns?: string | null
  tags?: string[]
  createdAt?: IsoTime
  email?: string | null
  emailVerified?: boolean
  twoFactorEnabled?: boolean
  birthDateMissing?: boolean
  /** The account is too young and will be deleted at the given time. */
  ageBlock?: { deleteAt: IsoTime } | null
  status?: PresenceStatus
  customStatus?: CustomStatus | null
}

export type PresenceStatus = 'online' | 'idle' | 'dnd' | 'offline' | 'invisible'

export interface CustomStatus {
  emoji: string | null
  text: string | null
  expiresAt: IsoTime | null
}

export interface PresenceActivity {
  type: 'playing' | 'listening' | 'watching' | 'streaming' | 'coding' | 'voice' | 'custom'
  name: string
  detail?: string | null
  startedAt?: IsoTime | null
}

export interface UserPresence {
  userId: Snowflake
  status: PresenceStatus
  activities: PresenceActivity[]
  customStatus: CustomStatus | null
}

export type RelationshipType = 'FRIEND' | 'PENDING_IN' | 'PENDING_OUT' | 'BLOCKED'

export interface Relationship {
  user: User
  type: RelationshipType
  since: IsoTime
  mutualCommunityCount?: number
}

/** The copy of their data that people may ask for. */
export interface DataExport {
  status: 'QUEUED' | 'RUNNING' | 'READY' | 'FAILED' | 'EXPIRED'
  createdAt: IsoTime
  expiresAt?: IsoTime | null
  url?: string | null
}

// ── Communities ─────────────────────────────────────────────────────────────────────────────────────────────────────

export interface Emoji {
  id: Snowflake
  name: string
  url: string
  animated: boolean
  /** Roles allowed to use it; empty means everyone. */
  roleIds: Snowflake[]
}

export interface Role {
  id: Snowflake
  communityId?: Snowflake
  name: string
  /** A role colour token or #rrggbb. */
  color: string | null
  iconUrl: string | null
  position: number
  permissions: string
  isEveryone: boolean
  hoist: boolean
  mentionable: boolean
  managed: boolean
}

export interface Member {
  communityId: Snowflake
  user: User
  roleIds: Snowflake[]
  nickname: string | null
  avatarUrl?: string | null
  timeoutUntil: IsoTime | null
  /** True until the member has passed the community's rules screening. */
  pending: boolean
  joinedAt?: IsoTime
}

interface CommunityFields {
  id: Snowflake
  name: string
  slug: string
  description?: string | null
  iconUrl: string | null
  iconArt: string | null
  bannerUrl: string | null
  bannerArt: string | null
  verified: boolean
  memberCount: number
  onlineCount: number
  ownerId: Snowflake
  systemChannelId: Snowflake | null
  defaultNotifications: 'ALL' | 'MENTIONS'
  emojis: Emoji[]
  member: Member
  activeEventsCount?: number
  upcomingEventsCount?: number
}

/** What a change of the community sends to all its members: no field that depends on the reader. */
export type CommunityUpdate = Pick<Community, 'id'> & Partial<Omit<CommunityFields, 'member'>>

/** A community as READY, COMMUNITY_CREATE and the joining calls deliver it. */
export interface Community extends CommunityFields {
  roles: Role[]
  channels: Channel[]
  voiceStates: VoiceState[]
  recordings?: LiveRecording[]
}

/** The same record as the realtime store keeps it: its lists live in maps of their own. */
export interface StoredCommunity extends CommunityFields {
  roleIds: Snowflake[]
}

export type ChannelType =
  | 'TEXT'
  | 'VOICE'
  | 'CATEGORY'
  | 'ANNOUNCEMENT'
  | 'FORUM'
  | 'STAGE'
  | 'THREAD_PUBLIC'
  | 'THREAD_PRIVATE'
  | 'DM'
  | 'GROUP_DM'

export interface PermissionOverwrite {
  id: Snowflake
  type: 'ROLE' | 'MEMBER'
  allow: string
  deny: string
}

export interface ForumTag {
  id: Snowflake
  name: string
  emoji: string | null
  /** Only those who manage threads may put it on a post. */
  moderated?: boolean
}

export interface Channel {
  id: Snowflake
  type: ChannelType
  communityId: Snowflake | null
  /** The category of a channel, the parent channel of a thread. */
  parentId: Snowflake | null
  name: string
  topic?: string | null
  position: number
  lastMessageId: Snowflake | null
  overwrites: PermissionOverwrite[]
  nsfw?: boolean
  rateLimitPerUser?: number
  /** In bit/s. */
  bitrate?: number
  /** How many people a room takes; 0 for no limit. */
  userLimit?: number
  /** Voices and pictures are encrypted from device to device. */
  e2ee?: boolean
  stageTopic?: string | null
  availableTags?: ForumTag[]
  /** The forum's order at first; names that this version does not know count as none. */
  defaultSortOrder?: string | null
  defaultLayout?: string | null
  /** Whether posts of the forum need a tag. */
  forumRequireTag?: boolean
  /** The reaction that is offered below each post of the forum. */
  defaultReactionEmoji?: string | null
  thread?: { private: boolean; isMember: boolean }
}

/** A direct or group conversation. */
export interface DmChannel {
  id: Snowflake
  type: 'DM' | 'GROUP_DM'
  communityId: null
  recipients: User[]
  lastMessageId: Snowflake | null
  /** Name, picture and owner of a group. */
  name?: string | null
  iconUrl?: string | null
  ownerId?: Snowflake | null
  /** Whether the server lets the user write here, and why not. */
  canMessage?: boolean
  reason?: string | null
  /** `TEAM` for the conversation of a team that the arena has put together. */
  arena?: string | null
}

export interface VoiceState {
  userId: Snowflake
  channelId: Snowflake
  communityId: Snowflake | null
  selfMute: boolean
  serverMute: boolean
  selfDeaf: boolean
  serverDeaf: boolean
  selfVideo: boolean
  selfStream: boolean
  streamStartedAt?: IsoTime | null
  joinedAt: IsoTime
  suppress?: boolean
  requestToSpeakAt?: IsoTime | null
}

/** Somebody came to a room, left it or shows something else there. */
export interface VoiceStateUpdate extends Omit<VoiceState, 'channelId'> {
  /** Null once the person has left voice. */
  channelId: Snowflake | null
  previousChannelId?: Snowflake | null
  user?: User
}

export interface PrivateCall {
  /** New for every call of a conversation. */
  id: Snowflake
  channelId: Snowflake
  startedBy: Snowflake
  ringing: Snowflake[]
  voiceStates: VoiceState[]
  /** When the second person came in. */
  answeredAt?: IsoTime | null
  e2ee?: boolean
  video?: boolean
}

export type RecordingMode = 'audio' | 'video'
export type RecordingStatus = 'starting' | 'recording' | 'processing' | 'ready' | 'failed'

/** The recording that runs in a channel now. Finished ones are records of the recordings list. */
export interface LiveRecording {
  id: Snowflake
  channelId: Snowflake
  communityId: Snowflake | null
  mode: RecordingMode
  status: RecordingStatus
  startedAt: IsoTime
  startedBy: { id: Snowflake; name: string } | null
}

// ── Reading and notifications ───────────────────────────────────────────────────────────────────────────────────────

export interface ReadState {
  channelId: Snowflake
  lastReadMessageId: Snowflake | null
  mentionCount: number
}

export interface NotificationSetting {
  /** A community, category or channel, or "0" for the global setting. */
  targetId: Snowflake
  scope: 'GLOBAL' | 'COMMUNITY' | 'CHANNEL'
  communityId: Snowflake | null
  level: 'INHERIT' | 'ALL' | 'MENTIONS' | 'NONE'
  muted: boolean
  muteUntil: IsoTime | null
  suppressEveryone: boolean
  suppressRoles: boolean
  mobilePush: boolean
}

export type NotificationTab = 'mentions' | 'replies' | 'events' | 'system'

/** The kinds that exist today. Newer servers may send others. */
export type NotificationType =
  | 'MENTION'
  | 'REPLY'
  | 'FRIEND_REQUEST'
  | 'FRIEND_ACCEPTED'
  | 'COMMUNITY_INVITE'
  | 'EVENT_STARTING'
  | 'EVENT_CREATED'
  | 'ROLE_GRANTED'
  | 'REPORT_RESOLVED'
  | 'DM'
  | 'BOARD_ASSIGNED'
  | 'BOARD_COMMENT'
  | 'BOARD_DUE'
  | 'RECORDING_READY'
  | 'RECORDING_FAILED'
  | 'ZEL_EXPIRING'
  | 'ZEL_CLAWBACK'
  | 'MARKET_ORDER'
  | 'CINEMA'
  | 'ARENA'
  | 'SYSTEM'

export interface UserNotification {
  id: Snowflake
  type: NotificationType
  tab: NotificationTab
  actor?: User | null
  community?: { id: Snowflake; name: string; iconUrl: string | null; iconArt: string | null } | null
  channel?: {
    id: Snowflake
    type: ChannelType
    name: string
    parentId?: Snowflake | null
    parentName?: string | null
  } | null
  message?: { id: Snowflake; preview: string } | null
  event?: { id: Snowflake; name: string; location: string | null } | null
  /** Depends on the type. Readers take a value only when it has the form that they expect. */
  extra: Record<string, unknown>
  createdAt: IsoTime
  readAt: IsoTime | null
}

export type NotificationCounts = Record<NotificationListTab, number>

/** Which notifications were read: the named ones, or those of a tab up to one of them. */
export interface NotificationReadSelector {
  ids?: Snowflake[] | null
  tab?: NotificationListTab | null
  upToId?: Snowflake | null
  readAt: IsoTime
}

// ── Messages ────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface MessageAuthor {
  id: Snowflake
  username: string
  displayName: string
  avatarUrl: string | null
  avatarArt: string | null
  bot?: boolean
}

export interface Attachment {
  id: Snowflake
  filename: string
  size: number
  contentType: string
  url: string | null
  /** Addresses by width, such as "480" and "1280". */
  variants?: Record<string, string>
  width?: number | null
  height?: number | null
  spoiler?: boolean
  status: 'UPLOADING' | 'READY' | 'FAILED'
  failureReason?: string | null
  art?: string | null
  /** Loudness of an audio file, bytes 0 to 255. */
  waveform?: number[] | null
  durationSec?: number | null
}

export interface MessageEmbed {
  url?: string | null
  type?: string
  siteName?: string | null
  title?: string | null
  description?: string | null
  imageUrl?: string | null
  imageWidth?: number | null
  art?: string | null
  providerIcon?: string | null
  playerUrl?: string | null
}

export interface MessageReaction {
  /** The character, or name:id for a community emoji. */
  emoji: string
  count: number
  me: boolean
  /** Up to three users who reacted. */
  sample: Snowflake[]
}

export interface MessagePoll {
  question: string
  options: { id: number; text: string; emoji: string | null; votes: number }[]
  allowMultiselect: boolean
  expiresAt: IsoTime | null
  ended: boolean
  totalVotes: number
  myVotes: number[]
}

export interface PollDraft {
  question: string
  options: { text: string; emoji?: string | null }[]
  allowMultiselect: boolean
  durationHours: number
}

export interface MessageReference {
  id: Snowflake
  author: MessageAuthor | null
  /** The first 200 characters of the quoted message. */
  content: string
  deleted: boolean
}

export interface ThreadSummary {
  id: Snowflake
  name: string
  archived: boolean
  messageCount: number
  lastMessageAt: IsoTime | null
}

/** What the composer hands to the message store, and the body of the request that sends it. */
export interface MessageDraft {
  content: string
  nonce: string
  replyTo?: Snowflake | null
  replyPing?: boolean
  attachmentIds?: Snowflake[]
  flags?: number
  poll?: PollDraft
  voiceNote?: boolean
  mediaTsMs?: number
}

/** A message as the server sends it. */
export interface ServerMessage {
  id: Snowflake
  channelId: Snowflake
  communityId: Snowflake | null
  /** DEFAULT, REPLY, POLL, VOICE_NOTE, ANNOUNCEMENT or a kind beginning with SYSTEM_. */
  type: string
  author: MessageAuthor | null
  authorName?: string | null
  authorAvatar?: string | null
  webhookId?: Snowflake | null
  content: string
  createdAt: IsoTime
  editedAt: IsoTime | null
  pinned: boolean
  mentions: Snowflake[]
  mentionRoles: Snowflake[]
  mentionEveryone: boolean
  flags: number
  replyPing?: boolean
  reference: MessageReference | null
  attachments: Attachment[]
  embeds: MessageEmbed[]
  reactions: MessageReaction[]
  poll: MessagePoll | null
  thread: ThreadSummary | null
  meta: Record<string, unknown> | null
  mediaTsMs?: number
  saved?: boolean
  nonce?: string | null
  deleted?: { by: Snowflake | null; at: IsoTime } | null
  /** Everyone the message notifies; only on gateway events. */
  mentionedUserIds?: Snowflake[]
}

/** A message that changed in part. */
export type MessagePatch = Partial<ServerMessage> & { id: Snowflake; channelId: Snowflake }

export interface ReactionEvent {
  channelId: Snowflake
  messageId: Snowflake
  userId: Snowflake
  emoji: string
}

export interface PollVoteEvent {
  channelId: Snowflake
  messageId: Snowflake
  userId: Snowflake
  /** Everything the user has voted for after the change. */
  optionIds: number[]
  poll: { options: { id: number; votes: number }[]; totalVotes: number }
}

export interface SavedMessageUpdate {
  messageId: Snowflake
  channelId: Snowflake
  saved: boolean
  note: string | null
  savedAt: IsoTime | null
}

/** How far somebody has read in a direct or group conversation. */
export interface ReadReceipt {
  channelId: Snowflake
  userId: Snowflake
  lastReadMessageId: Snowflake
}

/** A message as a window holds it. */
export interface MessageRecord extends Omit<ServerMessage, 'mentionedUserIds'> {
  /** Stable key of its row: the nonce of a message sent from here, else its identifier. */
  key: string
  /** Set while the server has not confirmed the message. */
  local?: 'pending' | 'failed'
  errorCode?: string
  /** For a failed message to one person: since when the two had been friends when it was sent, or null. */
  friendsSince?: IsoTime | null
  draft?: MessageDraft
  /** Arrived while the window showed the present, or was sent from here. */
  live?: boolean
}

export interface ThreadMembership {
  joined: boolean
  muted: boolean
}

export interface ThreadPreview {
  messageId: Snowflake
  author: User | null
  content: string
  image: { url: string | null; art: string | null; spoiler: boolean } | null
  reactionCount: number
}

export interface Thread {
  id: Snowflake
  type: 'THREAD_PUBLIC' | 'THREAD_PRIVATE'
  communityId: Snowflake
  parentId: Snowflake
  parentMessageId?: Snowflake | null
  ownerId: Snowflake
  name: string
  archived: boolean
  locked: boolean
  messageCount: number
  memberCount: number
  lastMessageId: Snowflake | null
  lastMessageAt?: IsoTime | null
  rateLimitPerUser: number
  appliedTags: Snowflake[]
  preview?: ThreadPreview | null
  me?: ThreadMembership | null
}

export interface ThreadMembersUpdate {
  threadId?: Snowflake
  /** Names the thread where `threadId` is absent. */
  id?: Snowflake
  memberCount: number
  addedUserIds: Snowflake[]
  removedUserIds: Snowflake[]
}

// ── Events ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface ScheduledEvent {
  id: Snowflake
  communityId: Snowflake
  channelId: Snowflake | null
  channel: { id: Snowflake; name: string } | null
  type: 'VOICE' | 'STAGE' | 'VIDEO' | 'EXTERNAL'
  status: 'SCHEDULED' | 'ACTIVE' | 'COMPLETED' | 'CANCELED'
  name: string
  description: string
  location: string | null
  startsAt: IsoTime
  endsAt: IsoTime | null
  startedAt?: IsoTime | null
  coverUrl: string | null
  coverArt: string | null
  interestedCount: number
  interestedSample: User[]
  creator: User | null
  community: { id: Snowflake; name: string; iconUrl: string | null; iconArt: string | null }
  me: { interested: boolean; canManage: boolean }
}

/** How many events of a community its reader finds there. */
export interface EventCounts {
  activeEventsCount: number
  upcomingEventsCount: number
}

// ── The first frame of a gateway session ────────────────────────────────────────────────────────────────────────────

export interface ReadyPayload {
  sessionId: string
  user: User
  settings: UserSettings
  users: User[]
  relationships: Relationship[]
  presences: UserPresence[]
  privateChannels: DmChannel[]
  communities: Community[]
  readStates: ReadState[]
  notificationSettings: NotificationSetting[]
  unreadNotifications: number
  calls?: PrivateCall[]
}
