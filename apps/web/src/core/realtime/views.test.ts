import type { NotificationSetting, UserPresence } from '@kelva/contract/records'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { channelOf, communityOf, conversationOf, ME, memberOf, partialEvent, readyOf, roleOf, userOf } from './fixtures'
import { useGatewayStore } from './store'
import {
  roleIconOf,
  selectChannelUnread,
  selectCommunityUnread,
  selectDisplayName,
  selectPersonView,
  selectRoleColor,
  selectUnreadDmCount,
} from './views'

const NOW = Date.parse('2026-06-01T12:00:00Z')
const friend = userOf('2')

const state = () => useGatewayStore.getState()
const mute = (targetId: string, muteUntil: string | null = null) =>
  state().apply('NOTIFICATION_SETTINGS_UPDATE', {
    targetId,
    setting: { targetId, muted: true, muteUntil } as NotificationSetting,
  })

beforeEach(() => {
  vi.useFakeTimers({ now: NOW })
  state().reset()
  state().apply(
    'READY',
    readyOf({
      users: [friend],
      privateChannels: [conversationOf('50', [friend], { lastMessageId: '5' }), conversationOf('51', [friend])],
      communities: [
        communityOf('10', {
          roles: [
            roleOf('10', { isEveryone: true, color: 'role-blue', position: 9 }),
            roleOf('11', { color: 'role-mint', position: 2 }),
            roleOf('12', { color: 'role-rose', position: 2, iconUrl: '/rose.png', name: 'Rose' }),
          ],
          channels: [
            channelOf('10', '20', { type: 'CATEGORY' }),
            channelOf('10', '21', { parentId: '20', lastMessageId: '100' }),
            channelOf('10', '22', { type: 'VOICE', lastMessageId: '100' }),
            channelOf('10', '23'),
          ],
          member: memberOf('10', ME, { nickname: 'Ada Kaptan' }),
        }),
      ],
      readStates: [{ channelId: '21', lastReadMessageId: '99', mentionCount: 3 }],
    }),
  )
})
afterEach(() => void vi.useRealTimers())

test('channels and conversations', () => {
  expect(selectChannelUnread(state(), '21')).toEqual({ unread: true, mentions: 3 })
  expect(selectChannelUnread(state(), '50')).toEqual({ unread: true, mentions: 0 })
  expect(selectChannelUnread(state(), '23')).toEqual({ unread: false, mentions: 0 })
  expect(selectUnreadDmCount(state())).toBe(1)
  mute('50')
  expect(selectUnreadDmCount(state())).toBe(0)
  state().apply('MESSAGE_ACK', { channelId: '50', lastReadMessageId: '0', mentionCount: 1 })
  expect(selectUnreadDmCount(state())).toBe(1)
})

test.each(['10', '20', '21'])('muting %s, the community, category or channel, leaves only the mentions', (targetId) => {
  expect(selectCommunityUnread(state(), '10')).toEqual({ unread: true, mentions: 3 })
  mute(targetId)
  expect(selectCommunityUnread(state(), '10')).toEqual({ unread: false, mentions: 3 })
})

test('a mute ends by time alone', () => {
  mute('21', new Date(NOW + 60_000).toISOString())
  expect(selectCommunityUnread(state(), '10').unread).toBe(false)
  vi.setSystemTime(NOW + 60_000)
  expect(selectCommunityUnread(state(), '10').unread).toBe(true)
})

test('a community follows its messages and what was read', () => {
  state().apply('MESSAGE_ACK', { channelId: '21', lastReadMessageId: '100', mentionCount: 0 })
  const read = selectCommunityUnread(state(), '10')
  expect(read).toEqual({ unread: false, mentions: 0 })
  state().apply(...partialEvent('MESSAGE_CREATE', { id: '101', channelId: '99', author: friend }))
  expect(selectCommunityUnread(state(), '10')).toBe(read)
  state().apply(...partialEvent('MESSAGE_CREATE', { id: '102', channelId: '23', author: friend }))
  expect(selectCommunityUnread(state(), '10').unread).toBe(true)
})

test('names come from the closest record', () => {
  state().apply('COMMUNITY_MEMBERS_CHUNK', {
    communityId: '10',
    members: [memberOf('10', friend, { nickname: 'İki' }), memberOf('10', userOf('3'))],
  })
  const names = ['1', '2', '3', '4'].map((id) => selectDisplayName(state(), '10', id))
  expect(names).toEqual(['Ada Kaptan', 'İki', 'User 3', 'Bilinmeyen kullanıcı'])
  expect(selectDisplayName(state(), null, '1')).toBe('Ada')
})

test('the first of the highest roles gives the colour, the highest with a picture the icon', () => {
  expect(selectRoleColor(state(), '10', ['10', '404', '11', '12'])).toBe('role-mint')
  expect(selectRoleColor(state(), '10', ['10'])).toBeNull()
  expect(roleIconOf(state().roles, ['11', '12'])).toEqual({ src: '/rose.png', label: 'Rose' })
})

const presence = (fields: Partial<UserPresence>): UserPresence => ({
  userId: '2',
  status: 'dnd',
  activities: [],
  customStatus: { emoji: '🎧', text: 'odakta', expiresAt: null },
  ...fields,
})
test.each([
  ['no presence', null, 'offline', null],
  ['a custom status', presence({}), 'dnd', { type: 'custom', name: '🎧 odakta' }],
  [
    'a custom status of text alone',
    presence({ customStatus: { emoji: null, text: 'odakta', expiresAt: null } }),
    'dnd',
    { type: 'custom', name: 'odakta' },
  ],
  [
    'activities, one of them a stream',
    presence({
      activities: [
        { type: 'playing', name: 'Satranç' },
        { type: 'streaming', name: 'Ekran' },
      ],
    }),
    'streaming',
    { type: 'playing', name: 'Satranç' },
  ],
])('a person with %s', (_, current, status, activity) => {
  if (current) state().apply('PRESENCE_UPDATE', current)
  const view = selectPersonView(state(), friend, { nickname: 'İki' })
  expect(view).toMatchObject({ id: '2', name: 'İki', handle: 'user2', status })
  expect(view.activity).toEqual(activity && { detail: null, startedAt: null, ...activity })
})

test('nobody is an unknown person and nothing else', () => {
  expect(selectPersonView(state(), null)).toEqual({ id: 'unknown', name: 'Bilinmeyen kullanıcı' })
})
