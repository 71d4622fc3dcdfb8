import type { NotificationSetting } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { handleDispatch } from '../gateway/gateway'
import { channelOf, communityOf, readyOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { inheritedLevel, resolveNotificationLevel } from './levels'

const NOW = Date.parse('2026-05-01T10:00:00Z')

type Settings = Record<string, Partial<NotificationSetting>>

/** Community 5 suggests mentions; channel 51 is in category 50, thread 52 in channel 51. */
function stateWith(settings: Settings) {
  const channels = [
    channelOf('5', '50', { type: 'CATEGORY' }),
    channelOf('5', '51', { parentId: '50' }),
    channelOf('5', '52', { parentId: '51', type: 'THREAD_PUBLIC' }),
  ]
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { channels, defaultNotifications: 'MENTIONS' })] }))
  const own = Object.entries(settings).map(([targetId, setting]) => [
    targetId,
    { targetId, level: 'INHERIT', ...setting },
  ])
  useGatewayStore.setState({ notificationSettings: Object.fromEntries(own) })
  return useGatewayStore.getState()
}

test.each<[string, Settings, string, string | null, string, boolean]>([
  ['the nearest level wins', { 50: { level: 'NONE' }, 5: { level: 'ALL' } }, '52', '5', 'NONE', false],
  ['a mute around it mutes a loud channel', { 51: { level: 'ALL' }, 5: { muted: true } }, '51', '5', 'ALL', true],
  ['a mute that has run out', { 51: { muted: true, muteUntil: '2026-05-01T09:59:00Z' } }, '51', '5', 'MENTIONS', false],
  ['the account’s default before the community’s', { 0: { level: 'ALL' } }, '51', '5', 'ALL', false],
  ['a conversation', {}, '900', null, 'ALL', false],
])('%s', (_, settings, channelId, communityId, level, muted) => {
  expect(resolveNotificationLevel(stateWith(settings), channelId, communityId, NOW)).toEqual({ level, muted })
})

test('what a target inherits leaves its own setting out', () => {
  const state = stateWith({ 51: { level: 'NONE' }, 5: { level: 'ALL' } })
  expect(inheritedLevel(state, { kind: 'channel', channelId: '51', communityId: '5' })).toBe('ALL')
  expect(inheritedLevel(state, { kind: 'community', communityId: '5' })).toBe('MENTIONS')
})
