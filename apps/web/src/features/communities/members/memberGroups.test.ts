/*
 * Checks the grouping, order, counts and caching of memberGroupsSelector against the real store.
 * Each test starts from a READY event with one community, then feeds in members and presences and
 * reads the groups through the selector. Keeping one selector across calls matters in the second
 * test, which compares objects by identity.
 */
import type { PresenceStatus, User } from '@kelva/contract/records'
import { beforeEach, expect, test } from 'vitest'
import { communityOf, memberOf, readyOf, roleOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { memberGroupsSelector } from './memberGroups'

const C = '900'
const { apply } = useGatewayStore.getState()
const labels = { online: 'Online', offline: 'Offline' }

function arrive(people: [User, string[], online: boolean][]) {
  apply('COMMUNITY_MEMBERS_CHUNK', {
    communityId: C,
    members: people.map(([user, roleIds]) => memberOf(C, user, { roleIds })),
    presences: people.map(([{ id }, , online]) => presenceOf(id, online ? 'online' : 'offline')),
  })
}
const presenceOf = (userId: string, status: PresenceStatus) => ({ userId, status, activities: [], customStatus: null })
const person = (id: string, displayName: string, fields: Partial<User> = {}) => userOf(id, { displayName, ...fields })

beforeEach(() => {
  // Two of these roles must never form a group: the everyone role although it is hoisted, and
  // Plain although it has the highest position, as it is not hoisted.
  const roles = [
    roleOf(C, { isEveryone: true, hoist: true }),
    roleOf('10', { name: 'Captains', hoist: true, position: 2 }),
    roleOf('11', { name: 'Crew', hoist: true, position: 1 }),
    roleOf('12', { name: 'Plain', position: 3 }),
  ]
  apply(
    'READY',
    readyOf({ communities: [communityOf(C, { roles, memberCount: 5000, onlineCount: 3000, ownerId: '21' })] }),
  )
})

/**
 * Without an argument each call gets a new selector with nothing cached; pass one in to test what
 * it keeps. A null result comes out as undefined.
 */
function shown(select = memberGroupsSelector(C, labels)) {
  const groups = select(useGatewayStore.getState())
  return groups?.map(({ label, count, members }) => [label, count, members.map(({ person: { name } }) => name)])
}

test('everybody is listed once, in Turkish order, and members never loaded count, too', () => {
  expect(shown()).toBeUndefined()
  arrive([
    [person('20', 'Zeynep'), ['11', '10'], true],
    [person('21', 'Ilgaz'), ['12'], true],
    [person('22', 'İrem'), [], true],
    [person('23', 'Çağla'), [], true],
    [person('24', 'Can'), ['10'], false],
    [person('25', 'Gone', { deactivated: true }), [], true],
  ])
  // Six of 5000 members are loaded, which leaves 4994. Four listed people are online, so 3000 - 4
  // = 2996 of the unloaded are online and 1998 offline. That gives 3 + 2996 = 2999 and 1 + 1998 =
  // 1999. The deactivated account is not listed, but it counts as loaded.
  expect(shown()).toEqual([
    ['Captains', 1, ['Zeynep']],
    ['Online', 2999, ['Çağla', 'Ilgaz', 'İrem']],
    ['Offline', 1999, ['Can']],
  ])
})

test('changes of strangers notify no subscriber, and one change renders one row', () => {
  arrive([
    [person('20', 'Ada'), [], true],
    [person('21', 'Efe'), [], true],
  ])
  const select = memberGroupsSelector(C, labels)
  const before = select(useGatewayStore.getState())
  // User 77 is no member here. The presences change, but no row does, so the very same array must
  // come back.
  apply('PRESENCE_UPDATE', presenceOf('77', 'online'))
  expect(select(useGatewayStore.getState())).toBe(before)

  apply('PRESENCE_UPDATE', presenceOf('20', 'idle'))
  const after = select(useGatewayStore.getState())
  expect(after?.[0]?.members[0]).toMatchObject({ person: { name: 'Ada', status: 'idle' }, crown: false })
  // Only Ada's row may be new. Efe's entry stays the same object, which lets a renderer skip it.
  expect(after?.[0]?.members[1]).toBe(before?.[0]?.members[1])
  apply('PRESENCE_UPDATE', presenceOf('20', 'offline'))
  expect(shown(select)?.map(([label]) => label)).toEqual(['Online', 'Offline'])
})
