import type { DmChannel } from '@kelva/contract/records'
import { parseParticipantIdentity } from '@kelva/contract/voice'
import type { TFunction } from 'i18next'
import { expect, test } from 'vitest'
import { readyOf, userOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { callTargetName, callTargetPath, isAtCallTarget } from './callTarget'
import { connectionView } from './connectionView'

/** Writes the key with its values, so that the tests read which text was chosen. */
const t = ((key: string, values: object = {}) => [key, ...Object.values(values)].join(' ')) as unknown as TFunction

const link = { rttMs: 40, lossPct: 2.345, jitterMs: null }

test.each([
  ['joining', [], 'en', 'conn.detail.connecting', ''],
  ['reconnecting', ['ping'], 'en', 'conn.detail.reconnecting', ''],
  ['connected', [], 'en', 'conn.detail.good', 'conn.stat.ping 40 · conn.stat.loss 2.3'],
  [
    'connected',
    ['ping', 'loss'],
    'tr',
    'conn.detail.ping · conn.detail.loss',
    'conn.stat.ping 40 · conn.stat.loss 2,3',
  ],
] as const)('a connection that is %s with %j is told in %s', (status, reasons, locale, summary, stats) => {
  expect(connectionView(t, { status, reasons: [...reasons], link, locale })).toEqual({ summary, stats })
})

test('a loss of many packets needs no decimals', () => {
  const { stats } = connectionView(t, {
    status: 'connected',
    reasons: [],
    link: { rttMs: null, lossPct: 12.6, jitterMs: null },
    locale: 'en',
  })
  expect(stats).toBe('conn.stat.loss 13')
})

test('the link back opens the conversation of a call and the channel of a room', () => {
  const room = callTargetPath({ channelId: '2', communityId: '1', isCall: false })
  expect(room).toBe('/c/1/2')
  expect(callTargetPath({ channelId: '2', communityId: '1', isCall: true })).toBe('/messages/2')
  expect(callTargetPath({ channelId: null, communityId: null, isCall: false })).toBeNull()
  const pages = ['/c/1/2', '/c/1/2/threads', '/c/1/23', '/home']
  expect(pages.filter((page) => isAtCallTarget(page, room))).toEqual(['/c/1/2', '/c/1/2/threads'])
  expect(isAtCallTarget('/home', null)).toBe(false)
})

test('a conversation is called by its name, or by who is in it', () => {
  const group = {
    type: 'GROUP_DM',
    recipients: [userOf('2', { displayName: 'Ece' }), userOf('3', { displayName: 'Can' })],
  }
  const privateChannels = [
    { ...group, id: '20', name: null },
    { ...group, id: '21', name: 'Film' },
  ] as DmChannel[]
  useGatewayStore.getState().apply('READY', readyOf({ privateChannels }))
  const state = useGatewayStore.getState()
  expect(['20', '21', '99', null].map((id) => callTargetName(state, id))).toEqual(['Ece, Can', 'Film', '', ''])
})

test('a companion belongs to its user', () => {
  expect(parseParticipantIdentity('12~v')).toEqual({ userId: '12', companion: true })
  expect(parseParticipantIdentity('12')).toEqual({ userId: '12', companion: false })
})
