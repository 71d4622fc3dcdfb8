/*
 * Checks how roles become a badge and a name colour, when a message counts as a mention of the
 * reader, and which messages are taken for published announcements. Records from the fixtures go
 * straight into the functions, with nothing rendered.
 */
import { PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { Role, ServerMessage } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { ME, OTHER, serverMessage } from '../../../core/messages/fixtures'
import { toMessageItem } from '../../../core/messages/window'
import { roleOf } from '../../../core/realtime/fixtures'
import { crosspostSource, mentionsMe, moderatorBadge, topRoleColor } from './authors'

/**
 * The position follows the id, so role 2 stands above role 1. Permissions are written as a decimal
 * string, and fields come last so that a case can override any default.
 */
const role = (id: string, permission: PermissionName, fields: Partial<Role> = {}) =>
  roleOf(id, { hoist: true, permissions: String(PERMISSION_FLAGS[permission]), position: Number(id), ...fields })

// The first case covers trimming, letter case and the Turkish spelling at once: ' MODERATÖR '
// becomes 'Mod'.
test.each<[string, Role[], ReturnType<typeof moderatorBadge>]>([
  ['a moderator by name', [role('1', 'MANAGE_MESSAGES', { name: ' MODERATÖR ' })], { label: 'Mod', tone: 'neutral' }],
  ['an administrator', [role('1', 'ADMINISTRATOR', { name: 'Staff' })], { label: 'Staff', tone: 'accent' }],
  [
    'the highest',
    [role('1', 'KICK_MEMBERS'), role('2', 'BAN_MEMBERS', { name: 'Üst' })],
    { label: 'Üst', tone: 'neutral' },
  ],
  ['no role that stands apart', [role('1', 'BAN_MEMBERS', { hoist: false })], null],
  ['no role that moderates', [role('1', 'SEND_MESSAGES')], null],
])('badge: %s', (_, roles, badge) => {
  const byId = Object.fromEntries(roles.map((entry) => [entry.id, entry]))
  expect(moderatorBadge(byId, Object.keys(byId))).toEqual(badge)
})

test('a name takes the colour of the highest role that has one', () => {
  // Role 2 is higher but has no colour, so role 1 decides. Id 3 has no role at all and must be
  // passed over without an error.
  const roles = { 1: roleOf('1', { color: 'role-amber', position: 1 }), 2: roleOf('2', { position: 2 }) }
  expect(topRoleColor(roles, ['1', '2', '3'])).toBe('role-amber')
})

const toMe = { id: '1', author: ME, content: '', deleted: false }
test.each<[string, Partial<ServerMessage>, boolean]>([
  ['my name', { mentions: [ME.id] }, true],
  ['my role', { mentionRoles: ['7'] }, true],
  ['everybody', { mentionEveryone: true }, true],
  ['everybody, by me', { mentionEveryone: true, author: ME }, false],
  ['an answer to me', { reference: toMe, replyPing: true }, true],
  ['a quiet answer to me', { reference: toMe, replyPing: false }, false],
  ['an answer to somebody else', { reference: { ...toMe, author: OTHER }, replyPing: true }, false],
])('a message mentions me: %s', (_, fields, expected) => {
  expect(mentionsMe(toMessageItem(serverMessage(1, fields)), ME.id, ['7'])).toBe(expected)
})

test('only a webhook message that names its original is a published announcement', () => {
  // It has no communityName, which is read as an empty text; a missing messageId, as in the last
  // case, rejects the whole source.
  const crosspost = { messageId: '1', channelId: '2', channelName: 'haberler' }
  expect(crosspostSource({ webhookId: '9', meta: { crosspost } })).toMatchObject({ messageId: '1', communityName: '' })
  expect(crosspostSource({ webhookId: null, meta: { crosspost } })).toBeNull()
  expect(crosspostSource({ webhookId: '9', meta: { crosspost: { channelId: '2' } } })).toBeNull()
})
