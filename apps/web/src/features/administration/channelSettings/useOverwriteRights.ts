/*
 * Tells what the user may do with a channel's overwrites, computed from the realtime store. Each
 * value is selected separately, so the answers follow changes to the member, the hierarchy and the
 * channel.
 */
import { hasPermission, outranksRole, PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { Role, Snowflake } from '@kelva/contract/records'
import {
  hierarchyContext,
  selectChannelPermissions,
  selectCommunityPermissions,
} from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'

/** The user's rights over a channel's overwrites. The server has the last word. */
export function useOverwriteRights(communityId: Snowflake, channelId: Snowflake) {
  const userId = useGatewayStore((state) => state.me?.id ?? '')
  const roleIds = useGatewayStore((state) => state.communities[communityId]?.member.roleIds)
  const hierarchy = useGatewayStore((state) => hierarchyContext(state, communityId))
  const communityRights = useGatewayStore((state) => selectCommunityPermissions(state, communityId))
  const channelRights = useGatewayStore((state) => selectChannelPermissions(state, channelId))
  // Owners hold every right.
  const isAdmin = hasPermission(communityRights, PERMISSION_FLAGS.ADMINISTRATOR)
  return {
    isAdmin,
    // Without a hierarchy, only an administrator may edit a role; anybody else has to outrank it.
    canEditRole: (role: Role) =>
      isAdmin || (hierarchy !== null && outranksRole(hierarchy, { userId, roleIds: roleIds ?? [] }, role)),
    // Measured by the rights in this channel, not in the community, so the channel's own
    // overwrites bear on what the user may set.
    canSet: (name: PermissionName) => isAdmin || hasPermission(channelRights, PERMISSION_FLAGS[name]),
  }
}
