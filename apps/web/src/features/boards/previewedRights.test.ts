import { permissionMask } from '@kelva/contract/permissions'
import { expect, test } from 'vitest'
import { communityOf, ME, readyOf, roleOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { boardDetail } from './fixtures'
import { withPreviewedRights } from './previewedRights'

test.each([
  ['an ordinary role only reads a board of others', [], false, false],
  ['an editor of the board works on its cards', ['12'], true, false],
  ['whoever manages boards may do everything', ['11'], true, true],
])('%s', (_, roleIds, canEdit, canManage) => {
  const roles = [
    roleOf('5', { isEveryone: true, permissions: '0' }),
    roleOf('11', { permissions: String(permissionMask('MANAGE_BOARDS')) }),
    roleOf('12'),
  ]
  useGatewayStore.getState().apply('READY', readyOf({ communities: [communityOf('5', { ownerId: ME.id, roles })] }))
  const preview = { communityId: '5', roleIds }
  useGatewayStore.setState({ rolePreview: preview })
  const detail = boardDetail()
  const board = { ...detail.board, editAll: false, editRoleIds: ['12'] }
  expect(withPreviewedRights({ ...detail, board }, preview).board).toMatchObject({ canEdit, canManage })
})
