import type { Member, MessageAuthor, Role, Snowflake } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { replaceEqualDeep } from '@tanstack/react-query'
import { type GatewayState, useGatewayStore } from '../../../core/realtime/store'
import { roleIconOf } from '../../../core/realtime/views'
import { type AuthorBadge, moderatorBadge, topRoleColor } from '../rows/authors'

/** How a row shows the author of its message. */
export interface AuthorView {
  person: PersonView
  badge: AuthorBadge | null
}

/** The webhook's own name. */
export interface AuthorOverride {
  name: string | null | undefined
  avatar: string | null | undefined
}

interface KnownView {
  member: Member | undefined
  author: MessageAuthor
  roles: Readonly<Record<Snowflake, Role>>
  view: AuthorView
}

export const UNKNOWN_AUTHOR_ID = 'unknown'

export function memberOfCommunity(
  state: Pick<GatewayState, 'members' | 'communities'>,
  communityId: Snowflake | undefined,
  userId: Snowflake,
): Member | undefined {
  if (!communityId) return undefined
  const own = state.communities[communityId]?.member
  return state.members[communityId]?.[userId] ?? (own?.user.id === userId ? own : undefined)
}

/**
 * Looks authors up for the rows of one list. A view keeps its identity until something in it changes, so that a change
 * of one member does not render everybody's messages again.
 */
export function createAuthorViews(communityId: Snowflake | undefined, unknownName: string) {
  const known = new Map<string, KnownView>()
  const nobody: MessageAuthor = {
    id: UNKNOWN_AUTHOR_ID,
    username: '',
    displayName: unknownName,
    avatarUrl: null,
    avatarArt: null,
  }

  return (author: MessageAuthor | null, override?: AuthorOverride): AuthorView => {
    author ??= nobody
    const key = override ? `${author.id} ${override.name ?? ''} ${override.avatar ?? ''}` : author.id
    const state = useGatewayStore.getState()
    const member = memberOfCommunity(state, communityId, author.id)
    // A message carries its author as of the day it was loaded.
    const newest = state.users[author.id] ?? author
    const before = known.get(key)
    if (before && before.member === member && before.author === newest && before.roles === state.roles) {
      return before.view
    }
    const view = replaceEqualDeep(before?.view, viewOf(newest, member, state.roles, override))
    known.set(key, { member, author: newest, roles: state.roles, view })
    return view
  }
}

function viewOf(
  author: MessageAuthor,
  member: Member | undefined,
  roles: Readonly<Record<Snowflake, Role>>,
  override?: AuthorOverride,
): AuthorView {
  const roleIds = member?.roleIds ?? []
  return {
    person: {
      id: author.id,
      name: override?.name || member?.nickname || author.displayName,
      handle: author.username,
      avatar: { src: override?.avatar || member?.avatarUrl || author.avatarUrl, art: author.avatarArt },
      roleColor: topRoleColor(roles, roleIds),
      roleIcon: roleIconOf(roles, roleIds),
      bot: author.bot,
    },
    badge: moderatorBadge(roles, roleIds),
  }
}
