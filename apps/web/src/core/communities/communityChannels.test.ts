import type { Channel, StoredCommunity, User } from '@kelva/contract/records'
import { snowflakeFromTime } from '@kelva/contract/snowflake'
import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { channelMapOf } from '../realtime/fixtures'
import { INITIAL_GATEWAY_STATE, useGatewayStore } from '../realtime/store'
import { defaultChannel, defaultInviteChannel, latestCommunityActivity } from './communityChannels'
import { setFolderOpen, useOpenFolders } from './folders'

const CREATE_INVITE = '512'
const VIEW_AND_INVITE = '513'

const channel = (id: string, type: Channel['type'], position: number, more: Partial<Channel> = {}): Channel => ({
  id,
  type,
  position,
  communityId: '1',
  parentId: null,
  name: `channel-${id}`,
  lastMessageId: null,
  overwrites: [],
  ...more,
})

function enter(channels: Channel[], systemChannelId: string | null = null): void {
  const community = {
    id: '1',
    ownerId: '9',
    systemChannelId,
    roleIds: ['1'],
    member: { roleIds: [], timeoutUntil: null },
  }
  useGatewayStore.setState({
    ...INITIAL_GATEWAY_STATE,
    me: { id: '2' } as User,
    communities: { 1: community as unknown as StoredCommunity },
    roles: { 1: { id: '1', position: 0, permissions: VIEW_AND_INVITE, isEveryone: true } as never },
    channels: channelMapOf(channels),
  })
}

const closed = { overwrites: [{ id: '1', type: 'ROLE' as const, allow: '0', deny: CREATE_INVITE }] }

test.each([
  ['the system channel', [channel('5', 'TEXT', 0), channel('6', 'VOICE', 1)], '6', '6'],
  ['a text channel before a voice channel', [channel('5', 'VOICE', 0), channel('6', 'TEXT', 1)], null, '6'],
  ['only where the user may invite', [channel('5', 'TEXT', 0, closed), channel('6', 'VOICE', 1)], '5', '6'],
  ['nowhere', [channel('5', 'TEXT', 0, closed)], '5', null],
])('an invitation leads to %s', (_, channels, systemChannelId, expected) => {
  enter(channels, systemChannelId)
  expect(defaultInviteChannel(useGatewayStore.getState(), '1')).toBe(expected)
})

test('the default channel is the first to read, in the order of the sidebar', () => {
  const inCategory = channel('6', 'FORUM', 0, { parentId: '7' })
  enter([channel('7', 'CATEGORY', 0), inCategory, channel('8', 'VOICE', 5)])
  expect(defaultChannel('1')?.id).toBe('6')
  enter([channel('8', 'VOICE', 5)])
  expect(defaultChannel('1')?.id).toBe('8')
})

test('the latest activity is that of the newest message', () => {
  const at = Date.parse('2027-01-05T12:00:00Z')
  const message = (ms: number) => String(snowflakeFromTime(ms))
  enter([
    channel('5', 'TEXT', 0, { lastMessageId: message(at - 1000) }),
    channel('6', 'FORUM', 1, { lastMessageId: message(at) }),
    channel('7', 'VOICE', 2, { lastMessageId: message(at + 1000) }),
  ])
  expect(latestCommunityActivity(useGatewayStore.getState(), '1')).toEqual({ name: 'channel-6', at: new Date(at) })
})

test('open folders are remembered', () => {
  setFolderOpen('3', true)
  setFolderOpen('4', true)
  setFolderOpen('3', false)
  expect([...renderHook(() => useOpenFolders()).result.current]).toEqual(['4'])
  expect(JSON.parse(localStorage.getItem('kelva.ui')!).openFolders).toEqual(['4'])
})
