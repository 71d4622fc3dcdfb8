import type { PresenceActivity, Relationship, RelationshipType, UserPresence } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { userOf } from '../realtime/fixtures'
import { friendsWithActivity, groupRelationships, onlineAmong } from './friendLists'

const people = (...entries: [id: string, type: RelationshipType, displayName: string, since?: string][]) =>
  Object.fromEntries(
    entries.map(([id, type, displayName, since = '2026-05-01']): [string, Relationship] => [
      id,
      { user: userOf(id, { displayName }), type, since },
    ]),
  )

function presenceOf(userId: string, status: UserPresence['status'], ...types: PresenceActivity['type'][]) {
  return { userId, status, activities: types.map((type) => ({ type, name: type })), customStatus: null }
}

const ids = (entries: readonly { user: { id: string } }[]) => entries.map(({ user }) => user.id).join(' ')

const relationships = people(
  ['1', 'FRIEND', 'renée'],
  ['2', 'FRIEND', 'Renee'],
  ['3', 'FRIEND', 'Aged name'],
  ['4', 'PENDING_IN', 'Zeki', '2026-05-02'],
  ['5', 'PENDING_IN', 'Ali', '2026-05-02'],
  ['6', 'PENDING_IN', 'Can', '2026-05-03'],
  ['7', 'PENDING_OUT', 'İnci'],
  ['8', 'BLOCKED', 'Bela'],
)
const users = { 3: userOf('3', { displayName: 'Zehra' }) }
const presences = { 1: presenceOf('1', 'invisible'), 2: presenceOf('2', 'offline'), 3: presenceOf('3', 'dnd') }

test('everybody is in the right list: names in Turkish order, requests the newest first', () => {
  const { all, incoming, outgoing, blocked } = groupRelationships(relationships, users)
  expect([onlineAmong(all, presences), all, incoming, outgoing, blocked].map(ids)).toEqual([
    '1 3',
    '1 2 3',
    '6 5 4',
    '7',
    '8',
  ])
  expect(all[2]!.user.displayName).toBe('Zehra')
})

test.each([
  [' @ ', '1 2 3'],
  ['RENÉ', '1 2'],
  ['@USER3', '3'],
  ['aged', ''],
])('%j finds the friends %j', (query, found) => {
  expect(ids(groupRelationships(relationships, users, query).all)).toBe(found)
})

test('of friends with an activity, those who stream come first', () => {
  const active = {
    1: presenceOf('1', 'online', 'playing'),
    2: presenceOf('2', 'online', 'custom'),
    3: presenceOf('3', 'idle', 'custom', 'streaming'),
    8: presenceOf('8', 'online', 'playing'),
  }
  expect(ids(friendsWithActivity(relationships, users, active))).toBe('3 1')
  expect(ids(friendsWithActivity(relationships, users, active, 1))).toBe('3')
  expect(friendsWithActivity(relationships, users, { 1: presenceOf('1', 'offline', 'playing') })).toEqual([])
})
