import type { UserNotification } from '@kelva/contract/records'
import { render } from '@testing-library/react'
import { beforeAll, expect, test } from 'vitest'
import { ensureNamespaces, i18n, setLanguage } from '../../core/texts/i18n'
import { notificationContext, notificationTitle } from './notificationText'

const actor = { id: '2', username: 'ece', displayName: '<b>Ece</b>', avatarUrl: null, avatarArt: null }
const community = { id: '5', name: 'Pixel', iconUrl: null, iconArt: null }
const event = { id: '3', name: 'Gece', location: 'Moda' }
const channel = { id: '7', type: 'TEXT', name: 'genel' } as const
const thread = { id: '8', type: 'THREAD_PUBLIC', name: 'konu', parentId: '7', parentName: 'genel' } as const

const notification = (type: string, fields: Partial<UserNotification>) =>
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
