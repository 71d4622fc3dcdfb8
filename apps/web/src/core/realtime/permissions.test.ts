/*
 * Checks what the signed-in user may see and do in one community, as owner, as ordinary member,
 * under a timeout and while previewing roles. Each test begins with a reset store and a READY
 * event that brings the same roles and channels, then changes the state through further events or
 * by setting `rolePreview` directly. The selectors are asked again after each change, so the tests
 * cover their caches as well as their results. The last test is apart from this and checks the
 * links to the moderation page.
 */
import { ALL_PERMISSIONS, permissionMask, TIMEOUT_PERMISSIONS } from '@kelva/contract/permissions'
import type { Community } from '@kelva/contract/records'
import { beforeEach, expect, test, vi } from 'vitest'
import { moderationPath } from '../communities/moderationLinks'
import { selectChannelTree } from './channels'
import { channelOf, communityOf, ME, memberOf, readyOf, roleOf } from './fixtures'
import { canAssignRole, isPrivateChannel, selectChannelPermissions, selectCommunityPermissions } from './permissions'
import { useGatewayStore } from './store'

const EVERYONE = permissionMask('VIEW_CHANNEL', 'SEND_MESSAGES', 'READ_MESSAGE_HISTORY')
const denied = [{ id: '10', type: 'ROLE' as const, allow: '0', deny: String(permissionMask('VIEW_CHANNEL')) }]

const state = () => useGatewayStore.getState()
/**
 * Beside the plain channels there are awkward ones: 22 names a category that does not exist, 23 is
 * a thread below the hidden channel 21, and 24 is a thread whose parent is unknown. 29 and 3 share
 * a position, so their ids decide the order. `fields` replaces whole parts of the community.
 */
const enter = (fields: Partial<Community> = {}) =>
  state().apply(
    'READY',
    readyOf({
      communities: [
        communityOf('10', {
          ownerId: ME.id,
          roles: [
            roleOf('10', { isEveryone: true, permissions: String(EVERYONE) }),
            roleOf('11', { position: 2, permissions: String(permissionMask('MANAGE_ROLES', 'MANAGE_CHANNELS')) }),
            roleOf('12', { position: 5 }),
          ],
          channels: [
            channelOf('10', '29', { position: 1 }),
            channelOf('10', '3', { position: 1 }),
            channelOf('10', '20', { type: 'CATEGORY' }),
            channelOf('10', '21', { parentId: '20', overwrites: denied }),
            channelOf('10', '22', { parentId: '404' }),
            channelOf('10', '23', { type: 'THREAD_PUBLIC', parentId: '21' }),
            channelOf('10', '24', { type: 'THREAD_PUBLIC', parentId: '404' }),
          ],
          ...fields,
        }),
      ],
    }),
  )
const preview = (...roleIds: string[]) => useGatewayStore.setState({ rolePreview: { communityId: '10', roleIds } })
const tree = () => {
  const { loose, categories } = selectChannelTree(state(), '10')
  return [
    loose.map(({ id }) => id),
    categories.map(({ category, channels }) => [category.id, channels.map((c) => c.id)]),
  ]
}

beforeEach(() => {
  state().reset()
  enter()
})

test('an owner who previews a role sees what it sees, and everything again afterwards', () => {
  // Equal positions fall back to comparing ids as strings, so '29' comes before '3'. Channel 22 is
  // absent because its category is missing, and threads are not listed.
  const all = [['29', '3'], [['20', ['21']]]]
  expect(tree()).toEqual(all)
  expect(selectChannelPermissions(state(), '21')).toBe(ALL_PERMISSIONS)
  preview()
  expect(tree()).toEqual([['29', '3'], []])
  expect(selectCommunityPermissions(state(), '10')).toBe(EVERYONE)
  expect(selectChannelPermissions(state(), '21')).toBe(0n)
  // Role 11 brings MANAGE_CHANNELS, so the category stays although channel 21 is still denied.
  preview('11')
  expect(tree()).toEqual([['29', '3'], [['20', []]]])
  useGatewayStore.setState({ rolePreview: null })
  expect(tree()).toEqual(all)
  expect(selectCommunityPermissions(state(), '10')).toBe(ALL_PERMISSIONS)
  expect(selectChannelPermissions(state(), '21')).toBe(ALL_PERMISSIONS)
})

test('a preview follows changes of the roles it shows', () => {
  preview('12')
  expect(tree()).toEqual([['29', '3'], []])
  // An administrator is not bound by overwrites, so channel 21 appears in spite of its denial.
  const permissions = String(permissionMask('ADMINISTRATOR'))
  state().apply('COMMUNITY_ROLE_UPDATE', { communityId: '10', role: roleOf('12', { position: 5, permissions }) })
  expect(tree()).toEqual([['29', '3'], [['20', ['21']]]])
})

test('the tree keeps its identity while other communities talk', () => {
  const before = selectChannelTree(state(), '10')
  // Community 99 is another one, so the list of community 10 is carried over to the new index as
  // the same array, and the tree cached for that array is found again.
  state().apply('CHANNEL_CREATE', channelOf('99', '90'))
  expect(selectChannelTree(state(), '10')).toBe(before)
  state().apply('CHANNEL_UPDATE', channelOf('10', '3', { name: 'renamed' }))
  expect(selectChannelTree(state(), '10')).not.toBe(before)
})

test("threads take their parent's overwrites, or their own without one", () => {
  // ME must not be the owner here, since an owner has every permission whatever the overwrites
  // say.
  enter({ ownerId: '999' })
  expect(selectChannelPermissions(state(), '21')).toBe(0n)
  expect(selectChannelPermissions(state(), '23')).toBe(0n)
  // The parent 404 is unknown, so the thread's own empty overwrites count and the base permissions
  // remain.
  expect(selectChannelPermissions(state(), '24')).toBe(EVERYONE)
  expect(selectChannelPermissions(state(), '404')).toBe(0n)
})

test('a timeout counts for the member and not for a preview', () => {
  enter({ ownerId: '999', member: memberOf('10', ME, { timeoutUntil: new Date(Date.now() + 60_000).toISOString() }) })
  expect(selectCommunityPermissions(state(), '10')).toBe(TIMEOUT_PERMISSIONS)
  preview()
  expect(selectCommunityPermissions(state(), '10')).toBe(EVERYONE)
})

test('a timeout ends in every channel by time alone', () => {
  // Fake time has to start before enter, because the end of the timeout is worked out from
  // Date.now().
  vi.useFakeTimers()
  enter({ ownerId: '999', member: memberOf('10', ME, { timeoutUntil: new Date(Date.now() + 60_000).toISOString() }) })
  expect(selectChannelPermissions(state(), '3')).toBe(TIMEOUT_PERMISSIONS)
  // One millisecond past the end. No event arrives in between, so this fails if a mask is cached
  // while a timeout is set.
  vi.advanceTimersByTime(60_001)
  expect(selectChannelPermissions(state(), '3')).toBe(EVERYONE)
  vi.useRealTimers()
})

test('a channel is private when @everyone is kept out, whatever the order of its roles', () => {
  const [everyone] = denied
  const other = { ...everyone!, id: '11' }
  const isPrivate = (...overwrites: typeof denied) => isPrivateChannel({ communityId: '10', overwrites })
  expect([isPrivate(other, everyone!), isPrivate(other), isPrivate()]).toEqual([true, false, false])
})

test('the shown roles decide what is offered, the real ones who outranks whom', () => {
  // The real member has role 11 at position 2, which is above 1 and below 5.
  enter({ ownerId: '999', member: memberOf('10', ME, { roleIds: ['11'] }) })
  const low = { id: '13', position: 1 }
  expect(canAssignRole(state(), '10', low)).toBe(true)
  expect(canAssignRole(state(), '10', { id: '12', position: 5 })).toBe(false)
  // The previewed member lacks MANAGE_ROLES, so nothing is offered even though the real rank would
  // do.
  preview()
  expect(canAssignRole(state(), '10', low)).toBe(false)
  // The preview reaches position 5 through role 12, yet the real position 2 is what is held
  // against 3.
  preview('11', '12')
  expect(canAssignRole(state(), '10', { id: '14', position: 3 })).toBe(false)
})

test('moderation links carry only what is given', () => {
  expect(moderationPath('10')).toBe('/c/10/settings/moderation')
  // The null report is left out, and `user` comes before `focus` although the caller gave them the
  // other way round.
  expect(moderationPath('10', { focus: 'notes', user: '2', report: null })).toBe(
    '/c/10/settings/moderation?user=2&focus=notes',
  )
})
