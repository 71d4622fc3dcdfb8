/** The public directory of communities. */

import type { CommunityLink, CommunitySummary } from './communities'
import type { ChannelType, IsoTime, LocaleCode, Snowflake, User } from './records'
import type { CommunityCategory } from './tables'

export interface ListedCommunity extends CommunitySummary {
  /** The public address on the preview page. */
  slug: string
  description: string
  tags: string[]
}

export interface DiscoveryCommunity extends ListedCommunity {
  category: CommunityCategory
}

export interface DiscoveryHome {
  featured: DiscoveryCommunity[]
  trending: DiscoveryCommunity[]
  categories: { id: CommunityCategory; count: number }[]
}

export interface DiscoverySearchPage {
  communities: DiscoveryCommunity[]
  total: number
  nextCursor?: string | null
}

export interface DiscoveryPreview {
  community: Omit<CommunitySummary, 'memberCount' | 'onlineCount'> & {
    description: string
    longDescription: string
    ownerId: Snowflake
    category: string
    preferredLocale: LocaleCode | ''
    createdAt: IsoTime
    tags: string[]
  }
  memberCount: number
  onlineCount: number
  stats: { newMembers7d: number; messages7d: number; activeMembers7d: number }
  /** New members have to accept the rules before they can write. */
  rulesScreening: boolean
  featuredChannels: { id: Snowflake; name: string; type: ChannelType; topic: string | null }[]
  rules: string
  events: { id: Snowflake; name: string; startsAt: IsoTime; interestedCount: number; status: string }[]
  mutualFriends?: User[]
  mutualFriendsCount: number
  channels: { id: Snowflake; name: string; type: ChannelType }[]
  links: CommunityLink[]
}

export interface DiscoveryRequirements {
  discoverable: boolean
  /** The server would accept listing the community. */
  eligible: boolean
  blockedByStaff: boolean
  requirements: {
    id: 'age' | 'members' | 'rules' | 'description' | 'safety'
    met: boolean
    required?: number
    current?: number
  }[]
}
