/*
 * Checks the rules behind invitations: reading a pasted code, reusing a link, choosing a channel
 * and listing friends. Times are measured from a fixed NOW, and the store is filled afresh before
 * each test.
 */
import type { Invite } from '@kelva/contract/communities'
import { HOUR_MS } from '@kelva/contract/durations'
import { permissionMask } from '@kelva/contract/permissions'
import { beforeEach, expect, test } from 'vitest'
import { channelOf, communityOf, ME, readyOf, roleOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { friendRows } from './friendRows'
import { DEFAULT_INVITE_SETTINGS, daysLeft, inviteChannelFor, reusableInvite } from './inviteRules'
import { parseInviteInput } from './parseInviteInput'

// Codes have 4 to 32 letters or digits, so 3 and 33 characters both fail. A link to a community
// fails because it has no invite part and its slashes do not fit a bare code.
test.each([
  ['AbC123xy', 'AbC123xy'],
  [' https://kelva.example/invite/AbC123xy ', 'AbC123xy'],
  ['kelva.example/invite/AbC123xy/?ref=1#x', 'AbC123xy'],
  ['abc', null],
  ['a'.repeat(33), null],
  ['ab-cd', null],
  ['https://kelva.example/c/AbC123xy', null],
  ['', null],
])('"%s" contains the invite %s', (text, code) => {
  expect(parseInviteInput(text)).toBe(code)
})

const NOW = Date.parse('2026-05-01T12:00:00Z')
/**
 * Reusable as it stands, with 72 hours left. Each row below changes one field, so a different
 * result can only come from that field.
 */
const invite = (fields: Partial<Invite> = {}): Invite => ({
  code: 'own1',
  channelId: '7',
  inviter: ME,
  uses: 0,
  expiresAt: new Date(NOW + 72 * HOUR_MS).toISOString(),
  ...DEFAULT_INVITE_SETTINGS,
  ...fields,
})

test.each<[string, Partial<Invite>, boolean]>([
  ['three days left', {}, true],
  ['no end', { expiresAt: null }, true],
  ['20 hours left', { expiresAt: new Date(NOW + 20 * HOUR_MS).toISOString() }, false],
  ['another host', { inviter: userOf('2') }, false],
  ['another channel', { channelId: '8' }, false],
  ['a limit of uses', { maxUses: 5 }, false],
])('an invite with %s is used again: %s', (_, fields, isReused) => {
  expect(reusableInvite([invite(fields)], ME.id, '7', DEFAULT_INVITE_SETTINGS, NOW) !== undefined).toBe(isReused)
})

// The 5 missing seconds leave about 1.9999 days. Rounding gives 2, where cutting off the fraction
// would give 1.
test('a link from last week shows how much of its time is left', () => {
  expect(daysLeft(invite({ expiresAt: new Date(NOW + 48 * HOUR_MS - 5000).toISOString() }), NOW)).toBe(2)
})

const INVITE = permissionMask('VIEW_CHANNEL', 'CREATE_INVITE').toString()
/**
 * Takes the right to invite away in a single channel, although the role for everyone grants it.
 */
const closed = [{ id: '5', type: 'ROLE' as const, allow: '0', deny: permissionMask('CREATE_INVITE').toString() }]

beforeEach(() => {
  // The voice channel stands before the text channels, so that the expected fallback, 12, shows
  // that position alone does not decide.
  const community = communityOf('5', {
    roles: [roleOf('5', { isEveryone: true, permissions: INVITE })],
    channels: [
      channelOf('5', '10', { type: 'CATEGORY' }),
      channelOf('5', '11', { type: 'VOICE', position: 0 }),
      channelOf('5', '12', { position: 1 }),
      channelOf('5', '13', { position: 2, overwrites: closed }),
    ],
  })
  useGatewayStore.getState().apply('READY', readyOf({ communities: [community] }))
})

test.each([
  ['the wished channel', '11', '11'],
  ['another one when a category is wished', '10', '12'],
  ['another one when the wished one is closed to invites', '13', '12'],
  ['the first text channel without a wish', null, '12'],
])('an invite leads to %s', (_, wished, expected) => {
  expect(inviteChannelFor(useGatewayStore.getState(), '5', wished)).toBe(expected)
})

test('friends are found by Turkish rules, those who can be invited first', () => {
  // The ids run from 2 to 5, so the member id 5 used below belongs to Çınar.
  const friends = ['Şule', 'İpek', 'Ilgın', 'Çınar'].map((displayName, index) =>
    userOf(String(index + 2), { displayName, username: `kisi${index}` }),
  )
  const relationships = Object.fromEntries(
    friends.map((user) => [user.id, { user, type: 'FRIEND' as const, since: '2026-01-01T00:00:00Z' }]),
  )
  const names = (search: string) =>
    friendRows(relationships, {}, new Set(['5']), search).map(({ user }) => user.displayName)
  // Çınar comes last as the only member, although Ç sorts before I. In the other group, Ilgın
  // precedes İpek as in the Turkish alphabet.
  expect(names('')).toEqual(['Ilgın', 'İpek', 'Şule', 'Çınar'])
  expect(names('ş')).toEqual(['Şule'])
  // Needs Turkish folding: the general lower case of İ is an i with a combining dot, which would
  // not contain this text.
  expect(names('ip')).toEqual(['İpek'])
  // Matches the username, as the display name has no such text.
  expect(names('kisi3')).toEqual(['Çınar'])
})
