/** The groups of a community's member list. */

import type { Member, Snowflake, User, UserPresence } from '@kelva/contract/records'
import type { MemberEntry, MemberGroup } from '@kelva/ui'
import { rolesByPosition } from '../../../core/realtime/permissions'
import type { GatewayState } from '../../../core/realtime/store'
import { roleIconOf, selectPersonView, selectRoleColor } from '../../../core/realtime/views'
import { compareNames } from '../../../core/texts/compareNames'

interface Row {
  member: Member
  user: User
  presence: UserPresence | undefined
  entry: MemberEntry
}

const isOnline = ({ presence }: Row) => presence !== undefined && presence.status !== 'offline'

function rowOf(state: GatewayState, communityId: Snowflake, member: Member, user: User): Row {
  const { nickname, roleIds } = member
  const person = selectPersonView(state, user, {
    nickname,
    roleColor: selectRoleColor(state, communityId, roleIds),
    roleIcon: roleIconOf(state.roles, roleIds),
  })
  const crown = state.communities[communityId]?.ownerId === user.id
  return { member, user, presence: state.presences[user.id], entry: { person, crown, bot: user.bot ?? false } }
}

/**
 * A selector for store hooks; null until the first members arrive. It runs for every presence of the platform, so it
 * creates a member's record again only when it has changed, and sorts only after a change of a name.
 */
export function memberGroupsSelector(
  communityId: Snowflake,
  labels: { online: string; offline: string },
): (state: GatewayState) => readonly MemberGroup[] | null {
  let last: GatewayState | null = null
  let rows = new Map<Snowflake, Row>()
  let sorted: Snowflake[] = []
  let groups: readonly MemberGroup[] = []

  return (state) => {
    const members = state.members[communityId]
    const community = state.communities[communityId]
    if (!members || !community) return null
    const isSame = (key: 'roles' | 'users' | 'presences') => state[key] === last?.[key]
    const hasNewCommunity = community !== last?.communities[communityId]
    const hasNewRoles = hasNewCommunity || !isSame('roles')
    if (!hasNewRoles && isSame('users') && isSame('presences') && members === last?.members[communityId]) return groups
    last = state

    const next = new Map<Snowflake, Row>()
    let isChanged = hasNewRoles
    let isResorted = false
    for (const userId in members) {
      const member = members[userId]!
      const user = state.users[userId] ?? member.user
      if (user.deactivated) continue
      const old = rows.get(userId)
      const isOld = old?.member === member && old.user === user && old.presence === state.presences[userId]
      const row = isOld && !hasNewRoles ? old : rowOf(state, communityId, member, user)
      next.set(userId, row)
      isChanged ||= row !== old
      isResorted ||= row.entry.person.name !== old?.entry.person.name
    }
    isResorted ||= next.size !== rows.size
    rows = next
    if (!isChanged && !isResorted) return groups

    if (isResorted) {
      const nameOf = (id: Snowflake) => next.get(id)!.entry.person.name
      // Starting from the last order, the nearly sorted ids need only a tenth of the comparisons.
      const ids = new Set([...sorted, ...next.keys()])
      sorted = [...ids].filter((id) => next.has(id)).sort((a, b) => compareNames(nameOf(a), nameOf(b)))
    }
    const hoisted = rolesByPosition(state, communityId).filter((role) => role.hoist && !role.isEveryone)
    const shown = sorted.map((id) => next.get(id)!)
    // The server counts those who were never loaded.
    const unloaded = Math.max(0, community.memberCount - Object.keys(members).length)
    const online = Math.min(unloaded, Math.max(0, community.onlineCount - shown.filter(isOnline).length))
    groups = groupRows(shown, hoisted, labels, { online, offline: unloaded - online })
    return groups
  }
}

/** Each person is listed once: under their highest hoisted role while online, else as an online or offline member. */
function groupRows(
  rows: readonly Row[],
  hoisted: readonly { id: Snowflake; name: string }[],
  labels: { online: string; offline: string },
  unloaded: { online: number; offline: number },
): MemberGroup[] {
  const byRole = new Map(hoisted.map(({ id }) => [id, [] as MemberEntry[]]))
  const online: MemberEntry[] = []
  const offline: MemberEntry[] = []
  for (const row of rows) {
    const role = hoisted.find(({ id }) => row.member.roleIds.includes(id))
    if (!isOnline(row)) offline.push(row.entry)
    else (role ? byRole.get(role.id)! : online).push(row.entry)
  }
  const group = (id: string, label: string, members: MemberEntry[], count = members.length) =>
    members.length > 0 ? [{ id, label, count, members }] : []
  return [
    ...hoisted.flatMap(({ id, name }) => group(id, name, byRole.get(id)!)),
    ...group('online', labels.online, online, online.length + unloaded.online),
    ...group('offline', labels.offline, offline, offline.length + unloaded.offline),
  ]
}
