/** What the server puts together for a person's home page. Every list comes in the order to show. */
import type { CommunitySummary } from './communities'
import type { ListedCommunity } from './discovery'
import type { Channel, IsoTime, PresenceActivity, ScheduledEvent, Snowflake, User, UserPresence } from './records'

export interface HomeData {
  greeting: { name: string }
  summary: HomeSummary
  /** What a new account does not have yet. */
  state: { noFriends: boolean; noCommunities: boolean }
  onlineFriends: { user: User; presence: UserPresence }[]
  friendsOnlineCount: number
  conversations: HomeConversation[]
  active: HomeActiveItem[]
  upcomingEvents: ScheduledEvent[]
  suggestedCommunities: ListedCommunity[]
  feed: HomeFeedItem[]
  recentCommunities: HomeRecentCommunity[]
}

/** What waits for the person, in numbers. */
export interface HomeSummary {
  mentions: number
  eventsToday: number
  unreadDms: number
  pendingFriendRequests: number
}

export interface HomeConversation {
  /** `dm`, `group_dm`, `thread`, or anything else for a channel of a community. */
  kind: string
  channel: { id: Snowflake; name: string; parentId?: Snowflake | null }
  community?: CommunitySummary | null
  /** The others of a direct or group conversation. */
  recipients: User[]
  title: string
  /** An empty text means a shared file. */
  lastMessage?: { authorName: string; text: string; createdAt: IsoTime } | null
  unreadCount: number
}

interface NamedPlace {
  id: Snowflake
  name: string
}

export interface HomeActiveItem {
  /** `voice`, `streaming`, `playing`, `event`, or anything else for another activity. */
  kind: string
  /** Events have none, but an `event`. */
  user?: User | null
  presence?: UserPresence | null
  activity?: PresenceActivity | null
  since?: IsoTime | null
  voice?: { channel: NamedPlace; community: NamedPlace; participantCount: number; participants: User[] } | null
  event?: ScheduledEvent | null
}

export interface HomeFeedItem {
  id: string
  kind: string
  /** The friend who did it. */
  actor?: User | null
  community?: (CommunitySummary & { slug: string }) | null
  channel?: Pick<Channel, 'id' | 'type' | 'parentId' | 'name'> | null
  event?: NamedPlace | null
  /** A stream's title. */
  detail?: string | null
  /** Until an event starts. */
  minutes?: number | null
  at: IsoTime
}

export interface HomeRecentCommunity {
  community: CommunitySummary
  voice?: { channel: { name: string }; count: number } | null
  topUnread?: { channel: { name: string }; count: number } | null
  newAnnouncement: boolean
  latest?: { authorName: string; text: string } | null
  unread: boolean
  mentionCount: number
}
