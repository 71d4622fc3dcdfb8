/*
 * Pins down the permission arithmetic: masks, community and channel permissions, rank between
 * members and roles, and edits of overwrites. One small community with a fixed clock serves the
 * tests, and helpers build members and overwrites for it from short lists of ids and names.
 * Expected values are bigint masks, so a single wrong bit fails a test.
 */
import { describe, expect, test } from 'vitest'
import {
  ALL_PERMISSIONS,
  CHANNEL_OVERWRITE_PERMISSIONS,
  canGrantPermissions,
  computeBasePermissions,
  computeChannelPermissions,
  type HierarchyContext,
  outranksMember,
  outranksRole,
  type PermissionMember,
  type PermissionName,
  parsePermissions,
  permissionMask,
  type ResolvedOverwrite,
  SEND_DEPENDENT_PERMISSIONS,
  sameOverwrites,
  setOverwriteState,
  TIMEOUT_PERMISSIONS,
} from './permissions'

/**
 * Passed in as the current time, so that timeouts are judged against this moment and not the day
 * of the run. `LATER` is an hour ahead and still in force.
 */
const NOW = Date.parse('2026-06-01T12:00:00Z')
const LATER = '2026-06-01T13:00:00Z'

const context: HierarchyContext = {
  communityId: '10',
  ownerId: '1',
  roles: [
    { id: '10', position: 0, permissions: permissionMask('VIEW_CHANNEL', 'SEND_MESSAGES', 'ATTACH_FILES', 'CONNECT') },
    { id: '11', position: 5, permissions: permissionMask('ADMINISTRATOR') },
    { id: '12', position: 3, permissions: permissionMask('MANAGE_MESSAGES') },
    { id: '13', position: 3, permissions: permissionMask('HOST_CINEMA') },
  ],
}
const member = (userId: string, ...roleIds: string[]): PermissionMember => ({ userId, roleIds })
const owner = member('1')
const admin = member('2', '11')
/**
 * '404' matches no role in `context` and must add nothing.
 */
const moderator = member('3', '12', '404')
const plain = member('4')

const overwrite = (
  targetId: string,
  allow: PermissionName[],
  deny: PermissionName[],
  targetType: 'ROLE' | 'MEMBER' = 'ROLE',
): ResolvedOverwrite => ({ targetId, targetType, allow: permissionMask(...allow), deny: permissionMask(...deny) })

test('the named masks are the values that the server uses', () => {
  expect([ALL_PERMISSIONS, TIMEOUT_PERMISSIONS, SEND_DEPENDENT_PERMISSIONS, CHANNEL_OVERWRITE_PERMISSIONS]).toEqual([
    17592186044415n,
    67108865n,
    10027008n,
    14293651129255n,
  ])
  // 2^64 - 1 sets 64 bits, but the result must be 2^44 - 1, so unknown high bits are dropped. The
  // value travels as text because a number is exact only up to 2^53 - 1.
  expect(parsePermissions(String(2n ** 64n - 1n))).toBe(ALL_PERMISSIONS)
  expect(parsePermissions(null)).toBe(0n)
})

test.each([
  ['the owner has everything', owner, ALL_PERMISSIONS],
  ['an administrator has everything', admin, ALL_PERMISSIONS],
  ['a timed-out administrator can only read', { ...admin, timeoutUntil: LATER }, TIMEOUT_PERMISSIONS],
  ['a timeout in the past is over', { ...admin, timeoutUntil: '2026-06-01T11:00:00Z' }, ALL_PERMISSIONS],
  [
    'roles add to @everyone, unknown roles do not count',
    moderator,
    permissionMask('VIEW_CHANNEL', 'SEND_MESSAGES', 'ATTACH_FILES', 'CONNECT', 'MANAGE_MESSAGES'),
  ],
])('in a community: %s', (_, actor, expected) => {
  expect(computeBasePermissions(context, actor, NOW)).toBe(expected)
})

const hidden = [overwrite('10', [], ['VIEW_CHANNEL'])]
const base = permissionMask('VIEW_CHANNEL', 'SEND_MESSAGES', 'ATTACH_FILES', 'CONNECT')
// In the row about the member's own overwrite, that overwrite stands first in the list and still
// beats the role's, so list order must not matter. Losing SEND_MESSAGES there also takes
// ATTACH_FILES away, which leaves VIEW_CHANNEL and CONNECT from `base` plus HOST_CINEMA.
test.each([
  ['a hidden channel leaves nothing', plain, { overwrites: hidden }, 0n],
  ['a hidden channel is open to administrators', admin, { overwrites: hidden }, ALL_PERMISSIONS],
  [
    'a role that allows beats a role that denies',
    member('5', '12', '13'),
    { overwrites: [overwrite('12', [], ['SEND_MESSAGES']), overwrite('13', ['SEND_MESSAGES'], [])] },
    base | permissionMask('MANAGE_MESSAGES', 'HOST_CINEMA'),
  ],
  [
    "the member's own overwrite beats its roles, and nobody attaches files without writing",
    member('5', '13'),
    { overwrites: [overwrite('5', [], ['SEND_MESSAGES'], 'MEMBER'), overwrite('13', ['SEND_MESSAGES'], [])] },
    permissionMask('VIEW_CHANNEL', 'CONNECT', 'HOST_CINEMA'),
  ],
  [
    'a private thread is closed to those who have not joined',
    plain,
    { overwrites: [], thread: { private: true, isMember: false } },
    0n,
  ],
  [
    'whoever manages threads sees private ones',
    plain,
    { overwrites: [overwrite('10', ['MANAGE_THREADS'], [])], thread: { private: true, isMember: false } },
    base | permissionMask('MANAGE_THREADS'),
  ],
  [
    'a timeout leaves only reading',
    { ...plain, timeoutUntil: LATER },
    { overwrites: [] },
    permissionMask('VIEW_CHANNEL'),
  ],
])('in a channel: %s', (_, actor, channel, expected) => {
  expect(computeChannelPermissions(context, actor, channel, NOW)).toBe(expected)
})

describe('hierarchy', () => {
  test.each([
    ['the owner outranks every role', owner, admin, true],
    ['nobody outranks the owner', admin, owner, false],
    ['equal ranks cannot act on each other', moderator, member('6', '13'), false],
    ['members without roles cannot act on each other', plain, member('6'), false],
    ['nobody acts on themselves', owner, owner, false],
  ])('%s', (_, actor, target, allowed) => {
    expect(outranksMember(context, actor, target)).toBe(allowed)
  })

  test('a role is edited from above, @everyone by anyone with a rank', () => {
    expect(outranksRole(context, moderator, { id: '13', position: 3 })).toBe(false)
    expect(outranksRole(context, admin, { id: '13', position: 3 })).toBe(true)
    expect(outranksRole(context, moderator, { id: '10', position: 99 })).toBe(true)
    expect(outranksRole(context, plain, { id: '10', position: 0 })).toBe(false)
  })

  test('nobody grants what they do not hold', () => {
    const mask = permissionMask('KICK_MEMBERS')
    // The first mask is what the actor holds, the second what is to be granted; BAN_MEMBERS is not
    // held, so the whole grant fails.
    expect(canGrantPermissions(mask, permissionMask('KICK_MEMBERS', 'BAN_MEMBERS'), false)).toBe(false)
    expect(canGrantPermissions(permissionMask('ADMINISTRATOR'), ALL_PERMISSIONS, false)).toBe(true)
    // With the last argument true, even an actor who holds nothing may grant everything.
    expect(canGrantPermissions(0n, ALL_PERMISSIONS, true)).toBe(true)
  })
})

test('an overwrite that was set back to inherit counts as none', () => {
  const flag = permissionMask('HOST_CINEMA')
  const denied = setOverwriteState(overwrite('12', ['HOST_CINEMA'], []), flag, 'deny')
  expect(denied).toEqual(overwrite('12', [], ['HOST_CINEMA']))
  // Inherit clears the bit on both sides, and an overwrite that neither allows nor denies equals a
  // missing one.
  expect(sameOverwrites([setOverwriteState(denied, flag, 'inherit')], [])).toBe(true)
  // The same id and masks, but one targets a role and the other a member, so they differ.
  expect(sameOverwrites([denied], [overwrite('12', [], ['HOST_CINEMA'], 'MEMBER')])).toBe(false)
})
