import { beforeEach, expect, test } from 'vitest'
import { channelOf, communityOf, ME, memberOf, readyOf, roleOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { pollProblem } from './pollDraft'
import { suggestChannels, suggestEmoji, suggestPeople } from './suggestions'

const VIEW_CHANNEL = '1'
const t = ((key: string) => key) as Parameters<typeof suggestPeople>[3]
const state = () => useGatewayStore.getState()

const NAMES = ['Zeynep', 'Çağla', 'Ali', 'Işıl', 'İrem', 'Can', 'Deniz', 'Şule', 'Ada2', 'Ozan']

beforeEach(() => {
  const community = communityOf('5', {
    member: memberOf('5', ME, { nickname: 'Kaptan' }),
    roles: [
      roleOf('5', { isEveryone: true, permissions: VIEW_CHANNEL, mentionable: true }),
      roleOf('51', { name: 'Yönetici', color: 'red', position: 2 }),
      roleOf('52', { name: 'Oyuncu', mentionable: true, position: 1 }),
    ],
    channels: [
      channelOf('5', '61', { name: 'genel', position: 1 }),
      channelOf('5', '62', { name: 'yeni-genel', position: 0 }),
      channelOf('5', '63', {
        name: 'genel-gizli',
        overwrites: [{ id: '5', type: 'ROLE', allow: '0', deny: VIEW_CHANNEL }],
      }),
      channelOf('5', '64', { name: 'Genel', type: 'CATEGORY' }),
    ],
  })
  const members = NAMES.map((displayName, index) =>
    memberOf('5', userOf(String(70 + index), { displayName }), { roleIds: ['51', '52'] }),
  )
  state().reset()
  state().apply('READY', readyOf({ communities: [community] }))
  state().apply('COMMUNITY_MEMBERS_CHUNK', { communityId: '5', members })
})

const titles = (query: string, mentionEveryone = false, recipients = [] as ReturnType<typeof userOf>[]) =>
  suggestPeople(
    state(),
    query,
    { communityId: recipients.length ? undefined : '5', recipients, mentionEveryone },
    t,
  ).map(({ title }) => title)

test('people come first in the order of the alphabet, then the roles that may be mentioned', () => {
  expect(titles('')).toEqual(['Ada2', 'Ali', 'Can', 'Çağla', 'Deniz', 'Işıl', 'İrem', 'Kaptan', '@Oyuncu'])
  expect(titles('', true)).toHaveLength(10)
  expect(titles('y', true)).toEqual(['Zeynep', '@Yönetici', '@Oyuncu'])
  expect(titles('ev', true)).toEqual(['@everyone'])
})

test('people are found by any of their names, however it is spelled; the colour is that of the highest role', () => {
  expect(titles('isil')).toEqual(['Işıl'])
  expect(titles('ada')).toEqual(['Ada2', 'Kaptan'])
  const [isil] = suggestPeople(state(), 'ışıl', { communityId: '5', recipients: [], mentionEveryone: false }, t)
  expect(isil).toMatchObject({ insert: '@Işıl', markup: '<@73>', color: 'red' })
})

test('a conversation offers its people and nobody from elsewhere', () => {
  expect(titles('', false, [userOf('90', { displayName: 'Ece' }), userOf('91', { deactivated: true })])).toEqual([
    'Ece',
  ])
})

test('only channels that can be seen are offered, the best match first', () => {
  expect(suggestChannels(state(), 'gen', '5').map(({ markup }) => markup)).toEqual(['<#61>', '<#62>'])
})

test('an emoji that may not be used here is not offered', () => {
  const found = [
    { id: 'c:1', name: 'gizli', src: '/1.png', keywords: [], locked: true },
    { id: 'c:2', name: 'kalp', src: '/2.png', keywords: [] },
    { id: 'heart', name: 'heart', native: '❤️', keywords: [] },
  ]
  expect(suggestEmoji(found).map(({ insert, markup }) => [insert, markup])).toEqual([
    [':kalp:', '<:kalp:2>'],
    ['❤️', undefined],
  ])
})

test.each([
  [' ', ['a', 'b'], 'question'],
  ['?', ['a', ' ', ''], 'options'],
  ['?', ['ILIK', '', 'ılık '], 'duplicate'],
  ['?', ['ILIK', 'ilik'], null],
])('a poll with the question %j and the options %j has the problem %s', (question, options, problem) => {
  const rows = options.map((text, key) => ({ key, text, emoji: null }))
  expect(pollProblem(question, rows)).toBe(problem)
})
