/** Seeing a community as some of its roles would see it. */

import { hasPermission, PERMISSION_FLAGS } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef } from 'react'
import { selectChannelPermissions, selectCommunityPermissions } from '../realtime/permissions'
import { type GatewayState, useGatewayStore } from '../realtime/store'

export function startRolePreview(communityId: Snowflake, roleIds: readonly Snowflake[]): void {
  useGatewayStore.setState({ rolePreview: { communityId, roleIds: [...new Set(roleIds)] } })
}

export function endRolePreview(): void {
  if (useGatewayStore.getState().rolePreview) useGatewayStore.setState({ rolePreview: null })
}

/** Whether a page is outside the community, or among its settings, where the user's real roles count. */
export function leavesRolePreview(communityId: Snowflake, path: string): boolean {
  const [, root, id, ...rest] = path.split('/')
  if (root !== 'c' || id !== communityId) return true
  return rest[0] === 'settings' || (rest[0] === 'channels' && rest[2] === 'settings')
}

/** Ends the preview when the user goes where it makes no sense. */
export function useEndRolePreviewOnLeave(path: string): void {
  const lastPath = useRef(path)
  useEffect(() => {
    if (path === lastPath.current) return
    lastPath.current = path
    const preview = useGatewayStore.getState().rolePreview
    if (preview && leavesRolePreview(preview.communityId, path)) endRolePreview()
  }, [path])
}

/** What the user may do in the community by their real roles, whichever are previewed. */
export function selectRealPermissions(state: GatewayState, communityId: Snowflake): bigint {
  return selectCommunityPermissions(state.rolePreview ? { ...state, rolePreview: null } : state, communityId)
}

/** The same for one channel. */
export function selectRealChannelPermissions(state: GatewayState, channelId: Snowflake): bigint {
  return selectChannelPermissions(state.rolePreview ? { ...state, rolePreview: null } : state, channelId)
}

/** Whether the user may see everything in the community, by their real roles. */
export function isOwnerOrAdministrator(communityId: Snowflake): boolean {
  return hasPermission(selectRealPermissions(useGatewayStore.getState(), communityId), PERMISSION_FLAGS.ADMINISTRATOR)
}
