/** What the server tells about a person beyond their public record. */
import type { EquippedCosmetics } from './cosmetics'
import type { CustomStatus, IsoTime, RelationshipType, Snowflake, User, UserPresence } from './records'

export interface ProfileConnection {
  provider: string
  handle: string
  url: string | null
  verified: boolean
}

export interface ProfileGalleryItem {
  id: Snowflake
  url: string | null
  /** The generated picture, which is drawn if there is no address. */
  art: string | null
  width: number | null
  height: number | null
  position: number
}

export interface MutualCommunity {
  id: Snowflake
  name: string
  iconUrl: string | null
  iconArt: string | null
}

export interface ProfileMembership {
  communityId: Snowflake
  joinedAt: IsoTime
  nickname: string | null
}

export interface UserProfile {
  user: User
  pronouns: string
  bio: string
  tags: string[]
  accentColor: string | null
  customStatus: CustomStatus | null
  createdAt: IsoTime
  /** Names of the public flags. */
  badges: string[]
  cosmetics: EquippedCosmetics | null
  connections: ProfileConnection[]
  gallery: ProfileGalleryItem[]
  /** Friends that the reader shares with the person; may hold fewer than there are. */
  mutualFriends: User[]
  mutualFriendsCount: number
  mutualCommunities: MutualCommunity[]
  mutualMemberships?: ProfileMembership[]
  /** The person in the community that the profile was asked for. */
  member: (ProfileMembership & { roleIds: Snowflake[] }) | null
  relationship: RelationshipType | null
  /** The reader's own note about the person. */
  note: string | null
  presence: UserPresence
}
