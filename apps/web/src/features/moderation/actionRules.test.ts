import type { ModerationAction } from '@kelva/contract/moderation'
import { permissionMask } from '@kelva/contract/permissions'
import { expect, test } from 'vitest'
import {
  buildCaseBody,
  checkModerationAction,
  durationParts,
  isNewAccount,
  type ModerationActionContext,
} from './actionRules'

const EVERYTHING: ModerationActionContext = {
  isSelf: false,
  perms: permissionMask('KICK_MEMBERS', 'BAN_MEMBERS', 'MODERATE_MEMBERS', 'MANAGE_MESSAGES'),
  messagePerms: null,
  isMember: true,
  above: true,
  banned: false,
  message: { id: '7', deleted: false },
}
const gone = { isMember: false, above: false }

test.each<[string, ModerationAction, Partial<ModerationActionContext>, string]>([
  ['oneself, before any right is asked for', 'KICK', { isSelf: true, perms: 0n }, 'self'],
  ['oneself, with a note', 'NOTE', { isSelf: true }, 'self'],
  ['without the right, before anything else', 'BAN', { ...gone, banned: true, perms: 0n }, 'BAN_MEMBERS'],
  ['somebody who has left', 'BAN', gone, 'ok'],
  ['somebody banned', 'BAN', { ...gone, banned: true }, 'banned'],
  ['somebody who has left', 'WARN', gone, 'notMember'],
  ['somebody above', 'TIMEOUT', { above: false }, 'hierarchy'],
  ['somebody above', 'NOTE', { above: false, perms: 0n }, 'ok'],
  ['with the right in this channel alone', 'DELETE_MESSAGE', { perms: 0n, messagePerms: EVERYTHING.perms }, 'ok'],
  ['without the right in this channel', 'DELETE_MESSAGE', { messagePerms: 0n }, 'MANAGE_MESSAGES'],
  ['whose author has left', 'DELETE_MESSAGE', gone, 'ok'],
  ['whose author stands above', 'DELETE_MESSAGE', { above: false }, 'hierarchy'],
  ['that is gone', 'DELETE_MESSAGE', { message: { id: '7', deleted: true } }, 'messageDeleted'],
  ['that never was', 'DELETE_MESSAGE', { message: null }, 'noMessage'],
])('%s: %s gives %s', (_, action, differences, result) => {
  const check = checkModerationAction(action, { ...EVERYTHING, ...differences })
  expect(check.ok ? 'ok' : 'permission' in check ? check.permission : check.block).toBe(result)
})

const given = {
  userId: '3',
  reason: ' why ',
  reportId: '9',
  messageId: '7',
  durationSec: 60,
  deleteMessageSeconds: 3600,
}

test.each<[ModerationAction, object]>([
  ['KICK', {}],
  ['TIMEOUT', { durationSec: 60 }],
  ['BAN', { deleteMessageSeconds: 3600 }],
  ['DELETE_MESSAGE', { messageId: '7' }],
  // The report stays open.
  ['NOTE', { resolveReport: false }],
])('%s sends only its own fields', (action, fields) => {
  const body = buildCaseBody({ ...given, deleteMessageSeconds: 3600, action })
  expect(body).toEqual({ userId: '3', action, reason: 'why', reportId: '9', ...fields })
})

test.each([
  [0, 0, 's'],
  [90, 90, 's'],
  [5400, 90, 'm'],
  [7200, 2, 'h'],
  [604_800, 1, 'w'],
])('%i seconds are %i %s', (seconds, count, unit) => {
  expect(durationParts(seconds)).toEqual({ unit, count })
})

test('an account is new for a week', () => {
  const created = '2026-06-01T00:00:00Z'
  expect(isNewAccount(created, Date.parse('2026-06-07T23:59:59Z'))).toBe(true)
  expect(isNewAccount(created, Date.parse('2026-06-08T00:00:00Z'))).toBe(false)
  expect(isNewAccount('', 0)).toBe(false)
})
