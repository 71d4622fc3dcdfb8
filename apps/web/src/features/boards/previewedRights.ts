import type { BoardDetail } from '@kelva/contract/boards'
import { hasCommunityPermission } from '../../core/realtime/permissions'
import { type RolePreview, useGatewayStore } from '../../core/realtime/store'

/** What a board tells of rights is the server's word about the user; previewed roles have only what they bring. */
export function withPreviewedRights(detail: BoardDetail, { communityId, roleIds }: RolePreview): BoardDetail {
  const { board } = detail
  if (board.communityId !== communityId) return detail
  const canManage = hasCommunityPermission(useGatewayStore.getState(), communityId, 'MANAGE_BOARDS')
  const isEditor = board.editAll || board.editRoleIds.some((id) => roleIds.includes(id))
  return { ...detail, board: { ...board, canManage, canEdit: canManage || isEditor } }
}
