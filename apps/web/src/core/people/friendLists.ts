/** The lists that screens draw of relationships: who is online, who asked, who is doing something. */
import type { IsoTime, Relationship, RelationshipType, Snowflake, User, UserPresence } from '@kelva/contract/records'
import { matchesPersonQuery } from '../texts/text'
import { freshUser } from './conversations'
import { compareByDisplayName, compareBySince, isOnlinePresence } from './relationships'

const ACTIVE_LIMIT = 8

type ById<Item> = Readonly<Record<Snowflake, Item>>

export interface FriendEntry {
  user: User
  type: RelationshipType
  since: IsoTime
  mutualCommunityCount?: number
}

export interface FriendWithPresence extends FriendEntry {
  presence: UserPresence
}

export interface RelationshipBuckets {
  all: FriendEntry[]
  incoming: FriendEntry[]
  outgoing: FriendEntry[]
  blocked: FriendEntry[]
}

/**
 * Everybody with whom the user has a relationship and whose name matches, each list in its order. Presences are left
 * out: they change all the time, and comparing a thousand names is slow.
 */
export function groupRelationships(
  relationships: ById<Relationship>,
  users: ById<User>,
  query = '',
): RelationshipBuckets {
  const buckets: RelationshipBuckets = { all: [], incoming: [], outgoing: [], blocked: [] }
  for (const { user: known, type, since, mutualCommunityCount } of Object.values(relationships)) {
    const user = freshUser(users, known)
    if (!matchesPersonQuery(user, query)) continue
    const entry = { user, type, since, mutualCommunityCount }
    if (type === 'FRIEND') buckets.all.push(entry)
    else if (type === 'PENDING_IN') buckets.incoming.push(entry)
    else if (type === 'PENDING_OUT') buckets.outgoing.push(entry)
    else buckets.blocked.push(entry)
  }
  buckets.all.sort(compareByDisplayName)
  buckets.blocked.sort(compareByDisplayName)
  buckets.incoming.sort(compareBySince)
  buckets.outgoing.sort(compareBySince)
  return buckets
}

export const onlineAmong = (friends: readonly FriendEntry[], presences: ById<UserPresence>): FriendEntry[] =>
  friends.filter(({ user }) => isOnlinePresence(presences[user.id]))

const isStreaming = ({ presence }: FriendWithPresence) => presence.activities.some(({ type }) => type === 'streaming')

/** Friends who are online and doing something, those who stream first. */
export function friendsWithActivity(
  relationships: ById<Relationship>,
  users: ById<User>,
  presences: ById<UserPresence>,
  limit = ACTIVE_LIMIT,
): FriendWithPresence[] {
  return Object.values(relationships)
    .flatMap(({ user, type, since }): FriendWithPresence[] => {
      const presence = presences[user.id]
      if (type !== 'FRIEND' || !presence || !isOnlinePresence(presence)) return []
      const isActive = presence.activities.some((activity) => activity.type !== 'custom')
      return isActive ? [{ user: freshUser(users, user), type, since, presence }] : []
    })
    .sort((a, b) => Number(isStreaming(b)) - Number(isStreaming(a)) || compareByDisplayName(a, b))
    .slice(0, limit)
}
