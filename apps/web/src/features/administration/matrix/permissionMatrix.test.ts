/*
 * Checks the reasons that the matrix builder gives for each cell, without rendering anything. The
 * cases share four roles and pass different overwrites, from none at all to a hidden channel and
 * one where writing is denied. Expected arrays read by permission, and within one by column in the
 * sorted order 7, 10, 9, 5. The first column is "admin" throughout, because role 7 is an
 * administrator and overwrites cannot change that.
 */
import { PERMISSION_NAMES, type PermissionName, permissionMask } from '@kelva/contract/permissions'
import { expect, test } from 'vitest'
import { buildPermissionMatrix, type MatrixRole } from './permissionMatrix'

const role = (id: string, position: number, names: PermissionName[] = []): MatrixRole => ({
  id,
  name: id,
  color: null,
  position,
  isEveryone: id === '5',
  permissions: permissionMask(...names),
})
const overwrite = (targetId: string, allow: PermissionName[], deny: PermissionName[], targetType = 'ROLE') => ({
  targetId,
  targetType: targetType as 'ROLE' | 'MEMBER',
  allow: permissionMask(...allow),
  deny: permissionMask(...deny),
})

const WRITER: PermissionName[] = ['VIEW_CHANNEL', 'SEND_MESSAGES', 'ATTACH_FILES']
const ROLES = [
  role('5', 0, WRITER),
  role('9', 2, ['SEND_MESSAGES', 'KICK_MEMBERS']),
  role('10', 2),
  role('7', 4, ['ADMINISTRATOR']),
]

/** The reasons of each shown permission, in the order of the columns. */
const matrixOf = (names: PermissionName[], overwrites: ReturnType<typeof overwrite>[] | null = null) =>
  buildPermissionMatrix({ communityId: '5', roles: ROLES, overwrites, names }).rows.map(({ cells }) => cells)

test('the highest role comes first and @everyone last; equal ones are ordered by their identifiers as texts', () => {
  const { roles, rows } = buildPermissionMatrix({
    communityId: '5',
    roles: ROLES,
    overwrites: null,
    names: PERMISSION_NAMES,
  })
  // As texts "10" sorts before "9", though as numbers it would be the other way round.
  expect(roles.map(({ id }) => id)).toEqual(['7', '10', '9', '5'])
  expect(new Set(rows.map(({ cells }) => cells[0]))).toEqual(new Set(['admin']))
})

test('what a role grants itself is named before what everybody has', () => {
  expect(matrixOf(['SEND_MESSAGES', 'KICK_MEMBERS'])).toEqual([
    ['admin', 'everyone', 'role', 'everyone'],
    ['admin', 'none', 'role', 'none'],
  ])
})

test('a hidden channel takes everything from those whom no overwrite of their own lets in', () => {
  const hidden = [overwrite('5', [], ['VIEW_CHANNEL']), overwrite('9', ['VIEW_CHANNEL'], ['VIEW_CHANNEL'])]
  expect(matrixOf(['VIEW_CHANNEL', 'SEND_MESSAGES', 'STREAM'], hidden)).toEqual([
    ['admin', 'overwrite-deny-everyone', 'overwrite-allow-role', 'overwrite-deny-everyone'],
    ['admin', 'implicit-view', 'role', 'implicit-view'],
    ['admin', 'none', 'none', 'none'],
  ])
})

test('without the right to write, sending files counts for nothing; overwrites of members count for no role', () => {
  // Role 10 gets writing back and keeps ATTACH_FILES, while 9 and 5 can see the channel but not
  // write, which gives "implicit-send". The last two overwrites match no column: one names the
  // builder's made-up member as if it were a role, the other is for a member. If either counted,
  // VIEW_CHANNEL would be denied and the losses would read "implicit-view".
  const quiet = [
    overwrite('5', ['ADD_REACTIONS'], ['SEND_MESSAGES']),
    overwrite('10', ['SEND_MESSAGES'], ['ADD_REACTIONS']),
    overwrite('matrix-member', [], ['VIEW_CHANNEL'], 'ROLE'),
    overwrite('1', [], ['VIEW_CHANNEL'], 'MEMBER'),
  ]
  expect(matrixOf(['SEND_MESSAGES', 'ATTACH_FILES', 'ADD_REACTIONS'], quiet)).toEqual([
    ['admin', 'overwrite-allow-role', 'overwrite-deny-everyone', 'overwrite-deny-everyone'],
    ['admin', 'everyone', 'implicit-send', 'implicit-send'],
    ['admin', 'overwrite-deny-role', 'overwrite-allow-everyone', 'overwrite-allow-everyone'],
  ])
})
