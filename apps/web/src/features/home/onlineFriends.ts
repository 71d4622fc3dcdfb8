import type { User, UserPresence } from '@kelva/contract/records'
import { freshUser } from '../../core/people/conversations'
import { isOnlinePresence } from '../../core/people/relationships'
import type { GatewayState } from '../../core/realtime/store'
import { compareNames } from '../../core/texts/compareNames'

export interface OnlineFriend {
  user: User
  presence: UserPresence
}

const compare = (a: OnlineFriend, b: OnlineFriend) =>
  Number(b.presence.activities.length > 0) - Number(a.presence.activities.length > 0) ||
  compareNames(a.user.displayName, b.user.displayName)

/**
 * A selector for store hooks: the friends who are online, the active ones first. It runs for presences of everybody in
 * every community, but returns a new list only when something changes among friends.
 */
export function onlineFriendsSelector(): (state: GatewayState) => readonly OnlineFriend[] {
  let last: GatewayState | undefined
  let found: OnlineFriend[] = []
  let ordered: readonly OnlineFriend[] = []
  return (state) => {
    const { relationships, presences, users } = state
    if (last?.relationships === relationships && last.presences === presences && last.users === users) return ordered
    last = state
    const next = Object.values(relationships).flatMap(({ type, user }): OnlineFriend[] => {
      const presence = presences[user.id]
      return type === 'FRIEND' && presence && isOnlinePresence(presence)
        ? [{ user: freshUser(users, user), presence }]
        : []
    })
    const isSame =
      next.length === found.length &&
      next.every(({ user, presence }, index) => found[index]?.user === user && found[index].presence === presence)
    if (isSame) return ordered
    found = next
    ordered = next.toSorted(compare)
    return ordered
  }
}
