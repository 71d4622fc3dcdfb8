/*
 * Checks followTargets against a store filled by one READY event, with two communities whose
 * channels each break or meet one of its conditions.
 */
import { permissionMask } from '@kelva/contract/permissions'
import { expect, test } from 'vitest'
import { channelOf, communityOf, readyOf, roleOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { followTargets } from './followTargets'

test('announcements can arrive where the user manages webhooks, but not where they come from', () => {
  const everyone = (id: string, ...names: Parameters<typeof permissionMask>) =>
    roleOf(id, { isEveryone: true, permissions: String(permissionMask(...names)) })
  // Takes VIEW_CHANNEL away again in a single channel, although the everyone role grants it.
  const hidden = [{ id: '10', type: 'ROLE' as const, allow: '0', deny: String(permissionMask('VIEW_CHANNEL')) }]
  useGatewayStore.getState().apply(
    'READY',
    readyOf({
      communities: [
        communityOf('10', {
          roles: [everyone('10', 'VIEW_CHANNEL', 'MANAGE_WEBHOOKS')],
          channels: [
            channelOf('10', '11', { type: 'ANNOUNCEMENT' }),
            channelOf('10', '12', { position: 3 }),
            channelOf('10', '13', { position: 1, type: 'ANNOUNCEMENT' }),
            channelOf('10', '14', { type: 'FORUM' }),
            channelOf('10', '15', { overwrites: hidden }),
          ],
        }),
        communityOf('20', { roles: [everyone('20', 'VIEW_CHANNEL')], channels: [channelOf('20', '21')] }),
      ],
    }),
  )
  // 11 is the source, 14 a forum, 15 hidden, and 21 lacks MANAGE_WEBHOOKS. The rest are sorted by
  // position, so 13 at 1 comes before 12 at 3.
  expect(followTargets(useGatewayStore.getState(), '11').map(({ id }) => id)).toEqual(['13', '12'])
})
