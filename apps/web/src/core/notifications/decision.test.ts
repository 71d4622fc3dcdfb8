import { describe, expect, test } from 'vitest'
import { decideNotification, mayChime, type NotificationCandidate, NotificationThrottle } from './decision'

const NOW = 1_000_000

const mention: NotificationCandidate = {
  kind: 'mention',
  channelId: '51',
  direct: true,
  permission: 'granted',
  desktopEnabled: true,
  eventReminders: true,
  status: 'online',
  quiet: false,
  dndAllowCalls: true,
  focused: false,
  activeChannelId: null,
  muted: false,
  level: 'ALL',
  now: NOW,
  lastShown: new Map(),
}
const inSight = { focused: true, activeChannelId: '51' }
const message = { kind: 'dm', direct: false } as const
const massMention = { direct: false } as const

test.each<[what: string, fields: Partial<NotificationCandidate>, shows: boolean | string, chimes: boolean]>([
  ['a mention', {}, true, true],
  ['without the permission', { permission: 'default' }, 'permission', true],
  ['with notifications off', { desktopEnabled: false }, 'disabled', true],
  ['in quiet hours', { quiet: true }, 'quiet', false],
  ['while not to be disturbed', { status: 'dnd' }, 'dnd', false],
  ['a call while not to be disturbed', { kind: 'call', status: 'dnd' }, true, false],
  ['a call that may not disturb either', { kind: 'call', status: 'dnd', dndAllowCalls: false }, 'dnd', false],
  ['an event without reminders', { kind: 'event', eventReminders: false }, 'reminders', true],
  ['in the channel in sight', inSight, 'focused', false],
  ['in another channel than the one in sight', { ...inSight, activeChannelId: '52' }, true, true],
  ['in the channel of a page in the background', { ...inSight, focused: false }, true, true],
  ['without a channel, with a page in sight that shows none', { focused: true, channelId: null }, true, true],
  ['a call in the conversation in sight', { ...inSight, kind: 'call' }, true, false],
  ['where nothing may notify', { level: 'NONE' }, 'level', false],
  ['by name in a muted channel', { muted: true }, true, true],
  ['a reply in a muted channel', { muted: true, kind: 'reply', direct: false }, true, true],
  ['of everyone in a muted channel', { muted: true, ...massMention }, 'muted', false],
  ['a message where only mentions notify', { ...message, level: 'MENTIONS' }, 'level', true],
  ['a message in a muted conversation', { ...message, muted: true }, 'muted', false],
  ['4 seconds after the last', { lastShown: new Map([['51', NOW - 4000]]) }, 'throttled', true],
  ['10 seconds after the last', { lastShown: new Map([['51', NOW - 10_000]]) }, true, true],
  ['after the clock was set back', { lastShown: new Map([['51', NOW + 60_000]]) }, true, true],
])('%s', (_, fields, shows, chimes) => {
  const candidate = { ...mention, ...fields }
  expect(decideNotification(candidate)).toEqual(shows === true ? { show: true } : { show: false, reason: shows })
  expect(mayChime(candidate, new NotificationThrottle())).toBe(chimes)
})

describe('a throttle', () => {
  test('holds back one place for its time, and never what has no place', () => {
    const throttle = new NotificationThrottle(3000)
    throttle.record('51', NOW)
    throttle.record(null, NOW)
    expect([throttle.holds('51', NOW + 2999), throttle.holds('51', NOW + 3000)]).toEqual([true, false])
    expect([throttle.holds('52', NOW), throttle.holds(null, NOW)]).toEqual([false, false])
  })

  test('forgets what is over when it has grown', () => {
    const throttle = new NotificationThrottle(3000)
    for (let place = 0; place < 200; place += 1) throttle.record(`${place}`, NOW + (place < 150 ? 0 : 2000))
    throttle.record('new', NOW + 3000)
    expect(throttle.times.size).toBe(51)
  })
})
