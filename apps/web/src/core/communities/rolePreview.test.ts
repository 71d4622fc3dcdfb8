/*
 * Checks which paths end a role preview, and that the hook ends it only on a move to such a path.
 * The hook starts on a settings path, yet the preview survives, since the first render is no move.
 */
import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useGatewayStore } from '../realtime/store'
import { leavesRolePreview, startRolePreview, useEndRolePreviewOnLeave } from './rolePreview'

test('a role preview lasts inside the community, except in its settings', () => {
  const paths = ['/c/1', '/c/1/5', '/c/1/channels', '/c/1/settings/roles', '/c/1/channels/5/settings', '/c/12', '/home']
  expect(paths.filter((path) => leavesRolePreview('1', path))).toEqual(paths.slice(3))

  // The repeated id is stored once.
  startRolePreview('1', ['7', '7'])
  const { rerender } = renderHook(({ path }) => useEndRolePreviewOnLeave(path), {
    initialProps: { path: '/c/1/settings' },
  })
  rerender({ path: '/c/1' })
  expect(useGatewayStore.getState().rolePreview).toEqual({ communityId: '1', roleIds: ['7'] })
  rerender({ path: '/home' })
  expect(useGatewayStore.getState().rolePreview).toBeNull()
})
