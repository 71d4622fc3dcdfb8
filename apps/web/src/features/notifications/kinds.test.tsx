import type { UserNotification } from '@kelva/contract/records'
import { render } from '@testing-library/react'
import { beforeAll, expect, test } from 'vitest'
import { ensureNamespaces, i18n, setLanguage } from '../../core/texts/i18n'
import { notificationContext, notificationIcon, notificationRoute, notificationTitle } from './kinds'

const actor = { id: '2', username: 'ece', displayName: '<b>Ece</b>', avatarUrl: null, avatarArt: null }
const community = { id: '5', name: 'Pixel', iconUrl: null, iconArt: null }
const message = { id: '9', preview: '' }
const event = { id: '3', name: 'Gece', location: 'Moda' }
const channel = { id: '7', type: 'TEXT', name: 'genel' } as const
const thread = { id: '8', type: 'THREAD_PUBLIC', name: 'konu', parentId: '7', parentName: 'genel' } as const

const notification = (type: string, fields: Partial<UserNotification> = {}) =>
  ({ id: '1', type, tab: 'system', extra: {}, createdAt: '', readAt: null, ...fields }) as UserNotification

beforeAll(async () => {
  await setLanguage('tr')
  await ensureNamespaces(['notifications'])
})

test.each<[type: string, fields: Partial<UserNotification>, title: string, context: string]>([
  ['MENTION', { actor, channel }, '*<b>Ece</b>* senden bahsetti', 'Direkt mesaj'],
  ['REPLY', { community, channel: thread }, '*Biri* mesajını yanıtladı', 'konu · #genel · Pixel'],
  ['REPLY', { community, channel: { ...thread, parentName: null } }, '*Biri* mesajını yanıtladı', '#konu · Pixel'],
  ['EVENT_STARTING', { event, extra: { minutes: '5' } }, '*Gece* 15 dakika içinde başlıyor', 'Moda'],
  ['EVENT_STARTING', { event, community, channel, extra: { phase: 'start' } }, '*Gece* başladı', 'Pixel · genel'],
  [
    'DM',
    { extra: { count: 2, from: ['Ada', { displayName: 'Can' }, null, 7] } },
    'Okunmamış *2 mesajın* e-postayla özetlendi',
    'Gönderenler: Ada, Can',
  ],
  ['BOARD_DUE', { extra: { cardTitle: 'Afiş', boardName: 'Kış' } }, '*Afiş* görevinin son günü yarın', 'Kış panosu'],
  ['ZEL_EXPIRING', { extra: { amount: 1500, expiresAt: 'yarın' } }, '*1.500 ZEL*  tarihinde sona erecek', ''],
  ['ZEL_CLAWBACK', { extra: { kind: 'toString', amount: 5 } }, '*5 ZEL* kazanımın geri alındı', ''],
  ['MARKET_ORDER', { extra: { status: 'LOST' } }, '*Epin siparişin tamamlanamadı*', ''],
  ['CINEMA', { extra: { kind: 'intermission_suggest' } }, '60 dakikadır izliyorsunuz: *ara verelim mi?*', ''],
  ['ARENA', { extra: { kind: 'constructor' } }, '*KELVA Arena*', ''],
  ['REPORT_RESOLVED', { extra: { title: '', body: 'Kaldırıldı.' } }, 'Bildirdiğin içerik incelendi', 'Kaldırıldı.'],
  ['SYSTEM', { extra: { title: '<b>Bakım</b>' } }, '*<b>Bakım</b>*', ''],
  ['SOMETHING_NEW', { extra: null! }, '*KELVA*', ''],
])('%s %j', (type, fields, title, context) => {
  const t = i18n.getFixedT('tr', 'notifications')
  const { container } = render(notificationTitle(notification(type, fields), t, 'tr'))
  for (const bold of container.querySelectorAll('b')) bold.prepend('*')
  for (const bold of container.querySelectorAll('b')) bold.append('*')
  expect([container.textContent, notificationContext(notification(type, fields), t)]).toEqual([title, context])
})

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
