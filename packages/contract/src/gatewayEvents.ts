/** Every event that the server sends over the realtime gateway, with its data. */
import type { ArenaQueueState, ArenaSession, MatchProposal } from './arena'
import type { ChannelSalon, Playback, Salon, SalonMembersUpdate, SalonReactions } from './cinema'
import type {
  AutoModExecution,
  AutoModRule,
  ModerationCase,
  RaidAlert,
  ReportWithUsers,
  SafetySettings,
} from './moderation'
import type { PlatformConfigPatch } from './platformConfig'
import type { RailLayout } from './railLayout'
import type {
  Attachment,
  Channel,
  Community,
  CommunityUpdate,
  DataExport,
  DmChannel,
  Emoji,
  EventCounts,
  LiveRecording,
  Member,
  MessagePatch,
  NotificationCounts,
  NotificationReadSelector,
  NotificationSetting,
  PollVoteEvent,
  PrivateCall,
  ReactionEvent,
  ReadReceipt,
  ReadState,
  ReadyPayload,
  Relationship,
  Role,
  SavedMessageUpdate,
  ScheduledEvent,
  ServerMessage,
  Snowflake,
  Thread,
  ThreadMembersUpdate,
  User,
  UserNotification,
  UserPresence,
  VoiceStateUpdate,
} from './records'
import type { UserSettings } from './userSettings'
import type { VoiceServerUpdate } from './voice'

/**
 * Keys are the names on the wire and values the types of their data. It exists only while
 * compiling, so nothing here checks what really arrives. The two types at the end are derived from
 * it: a key added or renamed here changes them as well.
 */
export interface GatewayEvents {
  /** A new session begins. Earlier events are not sent again; this record already contains their results. */
  READY: ReadyPayload
  /** The old session continues, and the missed events have just been sent. */
  RESUMED: object

  // People
  USER_UPDATE: User
  USER_SETTINGS_UPDATE: UserSettings
  RAIL_LAYOUT_UPDATE: RailLayout
  PRESENCE_UPDATE: UserPresence
  RELATIONSHIP_ADD: Relationship
  /**
   * Holds just the id, where RELATIONSHIP_ADD brings the whole record, so a reader has to find its
   * entry by the user.
   */
  RELATIONSHIP_REMOVE: { userId: Snowflake }
  DATA_EXPORT_UPDATE: DataExport

  // Communities
  COMMUNITY_CREATE: Community
  COMMUNITY_UPDATE: CommunityUpdate
  COMMUNITY_DELETE: { id: Snowflake; reason?: string }
  COMMUNITY_ROLE_CREATE: { communityId: Snowflake; role: Role }
  COMMUNITY_ROLE_UPDATE: { communityId: Snowflake; role: Role }
  /**
   * Creation and change bring the whole role; deletion names it by id.
   */
  COMMUNITY_ROLE_DELETE: { communityId: Snowflake; roleId: Snowflake }
  COMMUNITY_MEMBER_ADD: Member
  COMMUNITY_MEMBER_UPDATE: Member
  /**
   * The user is an object with an `id` and nothing else, so read `user.id` here, not `userId` as
   * in TYPING_START. The two ban events have the same shape.
   */
  COMMUNITY_MEMBER_REMOVE: { communityId: Snowflake; user: Pick<User, 'id'> }
  /** Answers one request for members, in this session only. */
  COMMUNITY_MEMBERS_CHUNK: { communityId: Snowflake; members: Member[]; presences?: UserPresence[] }
  /**
   * This map has no event for a single emoji added, renamed or removed; the data is a list and
   * does not say which entry changed.
   */
  COMMUNITY_EMOJIS_UPDATE: { communityId: Snowflake; emojis: Emoji[] }
  COMMUNITY_BAN_ADD: { communityId: Snowflake; user: Pick<User, 'id'> }
  COMMUNITY_BAN_REMOVE: { communityId: Snowflake; user: Pick<User, 'id'> }
  INVITE_CREATE: { communityId: Snowflake; code: string }
  INVITE_DELETE: { communityId: Snowflake; code: string }
  /**
   * Says only that something changed in this community. Whoever shows its webhooks must ask for
   * them again; the same holds for AUDIT_LOG_ENTRY_CREATE, and for CHANNEL_PINS_UPDATE with a
   * channel.
   */
  WEBHOOKS_UPDATE: { communityId: Snowflake }
  AUDIT_LOG_ENTRY_CREATE: { communityId: Snowflake }
  BOARD_UPDATE: {
    communityId: Snowflake
    boardId: Snowflake
    /** Set if only this card changed. */
    cardId?: Snowflake
  }

  // Channels and conversations
  CHANNEL_CREATE: Channel | DmChannel
  /**
   * The same event serves channels of communities and private conversations, so tell the two apart
   * before reading a field that only one of them has.
   */
  CHANNEL_UPDATE: Channel | DmChannel
  /**
   * `communityId` must be given, and is null for a channel that belongs to no community.
   */
  CHANNEL_DELETE: { id: Snowflake; communityId: Snowflake | null }
  /** Whether the reader hides the channel. */
  CHANNEL_FOLLOW_UPDATE: { communityId: Snowflake; channelId: Snowflake; hidden: boolean }
  CHANNEL_PINS_UPDATE: { channelId: Snowflake }
  CHANNEL_READ_RECEIPT: ReadReceipt
  TYPING_START: { channelId: Snowflake; userId: Snowflake }
  THREAD_CREATE: Thread
  THREAD_UPDATE: Thread
  /**
   * `parentId` may be missing or null, so a reader that keeps threads under their parents must
   * also be able to find one by its id alone.
   */
  THREAD_DELETE: { id: Snowflake; parentId?: Snowflake | null }
  THREAD_MEMBERS_UPDATE: ThreadMembersUpdate

  // Messages
  MESSAGE_CREATE: ServerMessage
  MESSAGE_UPDATE: MessagePatch
  MESSAGE_DELETE: { id: Snowflake; channelId: Snowflake; deletedBy?: Snowflake | null }
  /**
   * One `channelId` stands for all the ids, so messages of two channels need two events. Unlike
   * MESSAGE_DELETE, it has no field for who deleted them.
   */
  MESSAGE_DELETE_BULK: { channelId: Snowflake; ids: Snowflake[] }
  MESSAGE_ACK: ReadState
  MESSAGE_REACTION_ADD: ReactionEvent
  MESSAGE_REACTION_REMOVE: ReactionEvent
  MESSAGE_POLL_VOTE_ADD: PollVoteEvent
  MESSAGE_POLL_VOTE_REMOVE: PollVoteEvent
  ATTACHMENT_UPDATE: Attachment
  SAVED_MESSAGE_UPDATE: SavedMessageUpdate

  // Notifications
  NOTIFICATION_CREATE: UserNotification
  /**
   * The counts come along with the deletion, so a reader can take them over and need not know
   * whether the deleted notification was still unread.
   */
  NOTIFICATION_DELETE: { id: Snowflake; unread: NotificationCounts }
  NOTIFICATIONS_READ: NotificationReadSelector & { unread: NotificationCounts }
  /** Without `setting`, the target inherits the setting of what contains it. */
  NOTIFICATION_SETTINGS_UPDATE: { targetId: Snowflake; setting?: NotificationSetting | null }

  // Voice
  VOICE_STATE_UPDATE: VoiceStateUpdate
  VOICE_SERVER_UPDATE: VoiceServerUpdate
  /**
   * `recording` and `endedId` may each be missing or null, independently of each other, so test
   * both before use. A null `communityId` means a channel outside communities.
   */
  VOICE_RECORDING_UPDATE: {
    communityId: Snowflake | null
    channelId: Snowflake
    recording?: LiveRecording | null
    endedId?: Snowflake | null
  }
  CALL_CREATE: PrivateCall
  CALL_UPDATE: PrivateCall
  /**
   * No id of the call itself is sent; a reader finds the call to remove by its channel.
   */
  CALL_DELETE: { channelId: Snowflake }

  // Events of communities
  EVENT_CREATE: ScheduledEvent & { counts?: EventCounts }
  /**
   * The extra fields lie beside those of the event, not in an object around it. `previousStatus`
   * lets a reader notice a change of status without having kept the old event, but it may be
   * missing.
   */
  EVENT_UPDATE: ScheduledEvent & { counts?: EventCounts; previousStatus?: ScheduledEvent['status'] }
  EVENT_DELETE: { id: Snowflake; communityId: Snowflake; counts?: EventCounts }
  /**
   * Carries the count itself and not a step, so setting it stays right even if the same event is
   * handled twice.
   */
  EVENT_USER_ADD: { eventId: Snowflake; userId: Snowflake; interestedCount: number }
  EVENT_USER_REMOVE: { eventId: Snowflake; userId: Snowflake; interestedCount: number }

  // Moderation
  REPORT_CREATE: ReportWithUsers
  REPORT_UPDATE: ReportWithUsers
  MODERATION_CASE_CREATE: ModerationCase
  SAFETY_UPDATE: SafetySettings
  RAID_ALERT: RaidAlert
  AUTOMOD_RULE_CREATE: AutoModRule
  AUTOMOD_RULE_UPDATE: AutoModRule
  AUTOMOD_RULE_DELETE: { communityId: Snowflake; id: Snowflake }
  AUTOMOD_ACTION_EXECUTION: AutoModExecution

  // Cinema
  CINEMA_STATE: Playback
  CINEMA_MEMBERS: SalonMembersUpdate
  CINEMA_SALON: { salon: Salon }
  CINEMA_ENDED: { salonId: Snowflake; reason: string }
  CINEMA_PAUSE_REQUESTS: { salonId: Snowflake; count: number }
  CINEMA_REACTION: SalonReactions
  CINEMA_CHANNEL_UPDATE: { channelId: Snowflake; salon: ChannelSalon | null }

  // Arena
  ARENA_QUEUE_UPDATE: { queue: ArenaQueueState }
  ARENA_MATCH_PROPOSED: { proposal: MatchProposal }
  ARENA_MATCH_UPDATE: { proposalId: Snowflake; accepted: number; total: number }
  /**
   * Names the session but not the proposal, unlike the update and the cancellation, so it cannot
   * be matched to a proposal by its data.
   */
  ARENA_MATCH_CONFIRMED: { sessionId: Snowflake }
  ARENA_MATCH_CANCELLED: { proposalId: Snowflake; requeued: boolean }
  ARENA_RATING_PENDING: { sessionId: Snowflake }
  ARENA_PARTY_UPDATE: { partyId: Snowflake }
  /**
   * As with RESUMED, `object` promises no fields: a reader learns that something happened, not
   * what.
   */
  ARENA_SQUAD_UPDATE: object
  ARENA_SESSION_UPDATE: { session: ArenaSession }
  ARENA_LISTING_UPDATE: { listingId: Snowflake; request?: string | null; sessionId?: Snowflake | null }

  // The platform
  WALLET_UPDATE: { balance: number; pending: number; earned?: { amount: number; ruleCode?: string } }
  PLATFORM_CONFIG_UPDATE: PlatformConfigPatch
}

/**
 * The union of all keys above. GatewayEvent goes through it name by name and so keeps each name
 * with its own data: `['CALL_DELETE', data]` is allowed only if `data` has a `channelId`.
 */
export type GatewayEventName = keyof GatewayEvents

/** Any event with its data; checking the name also narrows the type of the data. */
export type GatewayEvent = { [Name in GatewayEventName]: [name: Name, data: GatewayEvents[Name]] }[GatewayEventName]
