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
  presence?: UserPresence
  mutualCommunityCount?: number
}

export interface RelationshipBuckets {
  online: FriendEntry[]
  all: FriendEntry[]
  incoming: FriendEntry[]
  outgoing: FriendEntry[]
  blocked: FriendEntry[]
}

/** Everybody whom the user stands in a relationship with and whose name matches, each list in its order. */
export function groupRelationships(
  relationships: ById<Relationship>,
  users: ById<User>,
  presences: ById<UserPresence>,
  query = '',
): RelationshipBuckets {
  const buckets: RelationshipBuckets = { online: [], all: [], incoming: [], outgoing: [], blocked: [] }
  for (const { user: known, type, since, mutualCommunityCount } of Object.values(relationships)) {
    const user = freshUser(users, known)
    if (!matchesPersonQuery(user, query)) continue
    const presence = presences[user.id]
    const entry = { user, type, since, presence, mutualCommunityCount }
    if (type === 'FRIEND') buckets.all.push(entry)
    else if (type === 'PENDING_IN') buckets.incoming.push(entry)
    else if (type === 'PENDING_OUT') buckets.outgoing.push(entry)
    else buckets.blocked.push(entry)
  }
  buckets.all.sort(compareByDisplayName)
  buckets.online = buckets.all.filter(({ presence }) => isOnlinePresence(presence))
  buckets.blocked.sort(compareByDisplayName)
  buckets.incoming.sort(compareBySince)
  buckets.outgoing.sort(compareBySince)
  return buckets
}

const isStreaming = ({ presence }: FriendEntry) => !!presence?.activities.some(({ type }) => type === 'streaming')

/** Friends who are online and doing something, those who stream first. */
export function friendsWithActivity(
  relationships: ById<Relationship>,
  users: ById<User>,
  presences: ById<UserPresence>,
  limit = ACTIVE_LIMIT,
): FriendEntry[] {
  return Object.values(relationships)
    .flatMap(({ user, type, since }): FriendEntry[] => {
      const presence = presences[user.id]
      const isActive =
        type === 'FRIEND' &&
        isOnlinePresence(presence) &&
        presence!.activities.some((activity) => activity.type !== 'custom')
      return isActive ? [{ user: freshUser(users, user), type, since, presence }] : []
    })
    .sort((a, b) => Number(isStreaming(b)) - Number(isStreaming(a)) || compareByDisplayName(a, b))
    .slice(0, limit)
}
