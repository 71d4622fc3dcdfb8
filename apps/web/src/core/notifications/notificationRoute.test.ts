import type { UserNotification } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { notificationIcon, notificationRoute } from './notificationRoute'

const community = { id: '5', name: 'Pixel', iconUrl: null, iconArt: null }
const channel = { id: '7', type: 'TEXT', name: 'genel' } as const
const thread = { id: '8', type: 'THREAD_PUBLIC', name: 'konu', parentId: '7' } as const
const message = { id: '9', preview: '' }
const event = { id: '3', name: 'Gece', location: null }

const notification = (type: string, fields: Partial<UserNotification> = {}) =>
  ({ id: '1', type, tab: 'system', extra: {}, createdAt: '', readAt: null, ...fields }) as UserNotification

test.each<[type: string, fields: Partial<UserNotification>, route: string | null]>([
  ['MENTION', {}, null],
  ['MENTION', { channel, message }, '/messages/7'],
  ['REPLY', { community, channel, message }, '/c/5/7/9'],
  ['MENTION', { community, channel }, '/c/5/7'],
  ['MENTION', { community, channel: thread, message }, '/c/5/7/threads/8'],
  ['MENTION', { community, channel: { ...thread, parentId: null }, message }, '/c/5/8/9'],
  ['FRIEND_REQUEST', {}, '/friends?tab=pending'],
  ['FRIEND_ACCEPTED', {}, '/friends'],
  ['COMMUNITY_INVITE', { community, extra: { inviteCode: 'a/b?c' } }, '/invite/a%2Fb%3Fc'],
  ['COMMUNITY_INVITE', { community, extra: { inviteCode: '..' } }, '/c/5'],
  ['COMMUNITY_INVITE', { extra: { inviteCode: '' } }, null],
  ['EVENT_CREATED', { community, event }, '/c/5/events/3'],
  ['EVENT_STARTING', { event }, '/events'],
  ['BOARD_DUE', { community, extra: { boardId: '4', cardId: '6' } }, '/c/5/boards/4?card=6'],
  ['BOARD_ASSIGNED', { community, extra: { boardId: '' } }, null],
  ['RECORDING_READY', { community, channel, extra: { recordingId: '2' } }, '/c/5/7?recording=2'],
  ['MARKET_ORDER', { extra: { orderId: '12' } }, '/market/orders/12'],
  ['MARKET_ORDER', { extra: { orderId: 12 } }, '/market'],
  ['CINEMA', { extra: { salonId: '4x' } }, null],
  ['ARENA', { extra: { kind: 'rating_pending', sessionId: '4' } }, '/arena?rate=4'],
  ['ARENA', { extra: { kind: 'rating_pending', sessionId: '4a' } }, '/arena'],
  ['ARENA', { extra: { kind: 'squad_formed', channelId: '7', sessionId: '4' } }, '/messages/7'],
  ['SYSTEM', { extra: { url: '/settings/notifications' } }, '/settings/notifications'],
  ['SYSTEM', { extra: { url: '//other.example' } }, null],
  ['SYSTEM', { extra: { url: '/\\other.example' } }, null],
  ['SYSTEM', { extra: { url: '/\t/other.example' } }, null],
  ['ARENA', { extra: null! }, '/arena'],
  ['constructor', {}, null],
])('%s %j leads to %s', (type, fields, route) => {
  expect(notificationRoute(notification(type, fields))).toBe(route)
})

test('kinds from the future have the general icon', () => {
  expect(notificationIcon(notification('toString'))).toBe('info')
  expect(notificationIcon(notification('BOARD_DUE'))).toBe('clock')
})
