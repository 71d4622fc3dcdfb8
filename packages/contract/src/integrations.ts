/** What the REST interface answers to those who run a community. */
import type { Emoji, IsoTime, Snowflake, User } from './records'

export interface CommunityEmoji extends Emoji {
  creator: User | null
  usageCount: number
  createdAt: IsoTime
}

export interface CommunityEmojis {
  emojis: CommunityEmoji[]
  /** How many of each kind the community may have. */
  limits: { static: number; animated: number }
}

/** A webhook in lists. Its secret address is sent only once, to whoever creates or renews it, and never stored. */
export interface Webhook {
  id: Snowflake
  /** INCOMING posts what is sent to its address, FOLLOWER what another community's channel announces. */
  type: 'INCOMING' | 'FOLLOWER'
  name: string
  avatarUrl: string | null
  channelId: Snowflake
  creator: User | null
  createdAt: IsoTime
  /** Only for a FOLLOWER. */
  source?: { communityName: string; channelName: string } | null
}
