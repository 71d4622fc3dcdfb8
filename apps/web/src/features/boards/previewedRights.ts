import type { BoardDetail } from '@kelva/contract/boards'
import { hasCommunityPermission } from '../../core/realtime/permissions'
import { type RolePreview, useGatewayStore } from '../../core/realtime/store'

/** The rights in a board's record are the user's own; previewed roles have only their own rights. */
export function withPreviewedRights(detail: BoardDetail, { communityId, roleIds }: RolePreview): BoardDetail {
  const { board } = detail
  if (board.communityId !== communityId) return detail
  const canManage = hasCommunityPermission(useGatewayStore.getState(), communityId, 'MANAGE_BOARDS')
  const isEditor = board.editAll || board.editRoleIds.some((id) => roleIds.includes(id))
  return { ...detail, board: { ...board, canManage, canEdit: canManage || isEditor } }
}
