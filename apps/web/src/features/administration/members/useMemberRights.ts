import type { Member, Role, Snowflake } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import { useMemo } from 'react'
import { hasCommunityPermission, rolesByPosition, selfOutranksMember } from '../../../core/realtime/permissions'
import { type GatewayState, useGatewayStore } from '../../../core/realtime/store'
import { assignableRoles } from '../../../shell/menus/memberRoles'

export interface MemberRights {
  communityId: Snowflake
  /** The community's roles without @everyone, highest first. */
  roles: readonly Role[]
  /** Those of them that the user may give and take. */
  assignable: readonly Role[]
  mayKick: boolean
  /** Whether there is anything that the user may do to several members at once. */
  mayAct: boolean
  outranks: (member: Member) => boolean
}

/** The user's rights over the members of a community, computed once for the whole list. */
export function useMemberRights(communityId: Snowflake): MemberRights {
  const allRoles = useGatewayStore((state) => state.roles)
  const roleIds = useGatewayStore((state) => state.communities[communityId]?.roleIds)
  const ownerId = useGatewayStore((state) => state.communities[communityId]?.ownerId)
  const self = useGatewayStore((state) => state.communities[communityId]?.member)
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what changes the answer
  return useMemo(() => {
    const state = useGatewayStore.getState()
    const mayKick = hasCommunityPermission(state, communityId, 'KICK_MEMBERS')
    return {
      communityId,
      roles: rolesByPosition(state, communityId).filter((role) => !role.isEveryone),
      assignable: assignableRoles(state, communityId),
      mayKick,
      mayAct: mayKick || hasCommunityPermission(state, communityId, 'MANAGE_ROLES'),
      outranks: ({ user, roleIds: held }) =>
        selfOutranksMember(useGatewayStore.getState(), communityId, { userId: user.id, roleIds: held }),
    }
  }, [communityId, allRoles, roleIds, ownerId, self])
}

/** Why nobody can select a member whom the user does not outrank. */
export function memberLockReason(state: GatewayState, communityId: Snowflake, { user }: Member, t: TFunction): string {
  if (state.communities[communityId]?.ownerId === user.id) return t('members.lock.owner')
  return t(state.me?.id === user.id ? 'members.lock.self' : 'members.lock.hierarchy')
}
