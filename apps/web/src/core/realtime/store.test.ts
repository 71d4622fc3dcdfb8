/*
 * Drives the shared gateway store with events and checks the state that results. The store, the
 * muted list and the rail counter outlive a single test, so each test starts from a reset followed
 * by one READY that carries `account`. From there a test applies more events and reads the state
 * back. Many tests keep an earlier state and compare by identity, which works because a change
 * produces new objects and leaves the old ones as they were.
 */
import type { Channel, ReadyPayload, Relationship, VoiceState } from '@kelva/contract/records'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { channelsOfCommunity } from './channelIndex'
import {
  channelOf,
  communityOf,
  conversationOf,
  ME,
  memberOf,
  partialEvent,
  readyOf,
  roleOf,
  settingsOf,
  userOf,
} from './fixtures'
import { useMutedUsersStore } from './mutedUsers'
import { applyRailLayout, changeGatewayState, pendingRailWrites, useGatewayStore } from './store'

/**
 * Reads the store anew on every call, whereas a result kept in a constant goes on showing the
 * moment it was taken. The before and after comparisons below rest on that.
 */
const state = () => useGatewayStore.getState()
/**
 * Takes the data as unknown, so a test can send payloads that lack fields or names that no event
 * has.
 */
const apply = (event: string, data: unknown) => state().apply(...partialEvent(event, data))

const friend = userOf('2')
const friendship: Relationship = { user: friend, type: 'FRIEND', since: '2026-01-01T00:00:00Z' }
/**
 * Null has to be passed explicitly for a call outside any community; leaving the argument out
 * gives community 10.
 */
const voiceOf = (userId: string, channelId: string, communityId: string | null = '10'): VoiceState => ({
  userId,
  channelId,
  communityId,
  selfMute: false,
  serverMute: false,
  selfDeaf: false,
  serverDeaf: false,
  selfVideo: false,
  selfStream: false,
  joinedAt: '2026-01-01T00:00:00Z',
})
const folder = { id: '77', name: 'Oyun', color: null, communityIds: ['10'] }

/**
 * The same people appear here in differing copies: user 2 is "older copy" in `users` but has the
 * fixture's name in the friendship and conversation, and the user's own member entry says "short
 * copy". User 2 is also in voice channel 22 and in the call of conversation 50 at once, which
 * later tests build on.
 */
const account: Partial<ReadyPayload> = {
  users: [userOf('2', { displayName: 'older copy' })],
  relationships: [friendship],
  privateChannels: [conversationOf('50', [friend], { lastMessageId: '900' })],
  communities: [
    communityOf('10', {
      roles: [roleOf('10', { isEveryone: true }), roleOf('11')],
      channels: [
        channelOf('10', '20', { type: 'CATEGORY' }),
        channelOf('10', '21', { parentId: '20' }),
        channelOf('10', '22', { type: 'VOICE' }),
      ],
      voiceStates: [voiceOf('2', '22')],
      recordings: [
        {
          id: '600',
          channelId: '22',
          communityId: '10',
          mode: 'audio',
          status: 'recording',
          startedAt: '2026-05-01T10:00:00Z',
          startedBy: null,
        },
      ],
      member: memberOf('10', { ...ME, displayName: 'short copy' }, { roleIds: ['11'] }),
    }),
    communityOf('12', { channels: [channelOf('12', '30')] }),
  ],
  calls: [{ id: '70', channelId: '50', startedBy: '2', ringing: ['1'], voiceStates: [voiceOf('2', '50', null)] }],
}

// The reset has to come before READY, because READY carries the connection and the role preview
// over from the previous state. The muted list and the rail counter live outside the store and
// need their own reset.
beforeEach(() => {
  state().reset()
  useMutedUsersStore.setState({ ids: [] })
  pendingRailWrites.pending = 0
  apply('READY', readyOf(account))
})

test('the channels of the largest accounts change and go like any others', () => {
  // Ids run from 1000 to 3999, and the loop below renames 1001 to 2199, so changed and unchanged
  // channels end up side by side.
  const many = Array.from({ length: 3000 }, (_, i) => channelOf('12', `${1000 + i}`))
  apply('READY', readyOf({ communities: [communityOf('12', { channels: many })] }))
  const names = () => new Map(channelsOfCommunity(state().channels, '12').map(({ id, name }) => [id, name]))
  const rename = (id: string, name: string) => apply('CHANNEL_UPDATE', channelOf('12', id, { name }))
  rename('1000', 'first')
  const before = state().channels
  for (let i = 1; i < 1200; i++) rename(`${1000 + i}`, `new ${i}`)
  // `before` was taken after the first rename only, so the 1199 writes that followed must not show
  // through in it.
  expect(before['1001']?.name).not.toBe('new 1')
  expect([names().get('1000'), names().get('1001'), names().get('2199')]).toEqual(['first', 'new 1', 'new 1199'])

  // @ts-expect-error It would list the latest changes only, so the compiler refuses it.
  expect(Object.values(state().channels).length).toBeLessThan(3000)

  // One deleted channel was renamed earlier and the other, 3500, has not been touched since READY.
  // Both must vanish, and a later rename must not bring them back: 3000 - 2 = 2998.
  apply('CHANNEL_DELETE', { id: '1001', communityId: '12' })
  apply('CHANNEL_DELETE', { id: '3500', communityId: '12' })
  rename('1002', 'after')
  expect([state().channels['1001'], state().channels['3500'], names().size]).toEqual([undefined, undefined, 2998])
})

describe('READY', () => {
  test('normalises the payload and lets the fuller copies of people win', () => {
    expect(state()).toMatchObject({
      ready: true,
      sessionId: 'session-1',
      users: { 1: { displayName: 'Ada' }, 2: { displayName: 'User 2' } },
      communityOrder: ['10', '12'],
      communities: { 10: { roleIds: ['10', '11'] } },
      voice: { 22: { 2: { channelId: '22' } }, 50: { 2: { channelId: '50' } } },
      recordings: { 22: { id: '600' } },
    })
    expect(state().communities['10']).not.toHaveProperty('channels')
  })

  test('replaces everything but the connection and a role preview', () => {
    const rolePreview = { communityId: '10', roleIds: ['11'] }
    // These are the two fields that `apply` takes from the old state on READY; the rest starts
    // from the initial state.
    useGatewayStore.setState({ rolePreview, connection: 'connected' })
    apply('TYPING_START', { channelId: '21', userId: '2' })
    apply('READY', readyOf())
    expect(state()).toMatchObject({ rolePreview, connection: 'connected', typing: {}, communities: {}, calls: {} })
  })
})

describe('the snapshot for a new tab', () => {
  test('rebuilds the same state there', () => {
    applyRailLayout({ order: ['12', '10'], folders: [folder] })
    const before = state()
    // A structured clone throws on functions, so this also demands that the snapshot is plain
    // data. READY clears the store first, hence whatever equals the old state afterwards came out
    // of the snapshot.
    apply('READY', structuredClone(before.snapshot()))
    expect(state()).toEqual({ ...before, members: {}, typing: {} })
  })

  test('carries people as they are now', () => {
    // The friend is held twice, in `users` and inside the relationship, and both copies must carry
    // the new name after the round trip.
    apply('USER_UPDATE', { ...friend, displayName: 'Renamed' })
    apply('READY', structuredClone(state().snapshot()))
    expect(state().users['2']?.displayName).toBe('Renamed')
    expect(state().relationships['2']?.user.displayName).toBe('Renamed')
  })

  test('does not exist before the first READY', () => {
    state().reset()
    expect(state().snapshot()).toBeNull()
  })
})

describe('the rail', () => {
  test('keeps communities that a layout lacks, after the others', () => {
    // Community 10 is missing from this order, so the rail shows it after 12, while the settings
    // keep the order just as it was given.
    applyRailLayout({ order: ['12'], folders: [folder] })
    expect(state()).toMatchObject({
      communityOrder: ['12', '10'],
      railFolders: [folder],
      settings: { communityOrder: ['12'], communityFolders: [folder] },
    })
  })

  test("ignores the server's echo while a local change is being saved", () => {
    // A raised counter stands for a save in progress. The event is dropped rather than queued,
    // which is why the same layout has to be sent again once the counter is back at 0.
    pendingRailWrites.pending = 1
    apply('RAIL_LAYOUT_UPDATE', { order: ['12', '10'], folders: [] })
    expect(state().communityOrder).toEqual(['10', '12'])
    pendingRailWrites.pending = 0
    apply('RAIL_LAYOUT_UPDATE', { order: ['12', '10'], folders: [] })
    expect(state().communityOrder).toEqual(['12', '10'])
  })
})

// Each case must give back the very same state object, not an equal copy. "constructor" is there
// because a plain object lookup would find the inherited function, and recording 599 because the
// ongoing one in channel 22 is 600.
test.each([
  ['an unknown event', 'BOARD_UPDATE', {}],
  ['an event named like an inherited property', 'constructor', {}],
  ['an unknown community', 'COMMUNITY_UPDATE', { id: '99', name: 'x' }],
  ['a stranger leaving the friend list', 'RELATIONSHIP_REMOVE', { userId: '99' }],
  ['a thread', 'CHANNEL_UPDATE', channelOf('10', '40', { type: 'THREAD_PUBLIC' })],
  ['the end of an older recording', 'VOICE_RECORDING_UPDATE', { channelId: '22', endedId: '599' }],
  ['a notification that was read elsewhere', 'NOTIFICATION_CREATE', { readAt: '2026-01-01T00:00:00Z' }],
  ['the end of an unknown call', 'CALL_DELETE', { channelId: '51' }],
])('%s changes nothing and notifies no subscriber', (_, event, data) => {
  // Zustand calls its subscribers whenever the state object is a different one, so even a needless
  // copy would be caught here.
  const listener = vi.fn()
  const unsubscribe = useGatewayStore.subscribe(listener)
  apply(event, data)
  unsubscribe()
  expect(listener).not.toHaveBeenCalled()
})

test('a call that ends no longer rings, and nobody is in it', () => {
  // The fallback accepts both an empty entry and a missing one for the channel's voice states.
  const shown = () => [state().calls['50']?.ringing, Object.keys(state().voice['50'] ?? {})]
  expect(shown()).toEqual([['1'], ['2']])
  apply('CALL_DELETE', { channelId: '50' })
  expect(shown()).toEqual([undefined, []])
})

test('a message copies only the maps and entries it touches', () => {
  const before = state()
  apply('MESSAGE_CREATE', { id: '901', channelId: '21', author: friend })
  expect(state().channels['21']?.lastMessageId).toBe('901')
  expect(state().channels['22']).toBe(before.channels['22'])
  expect(before.channels['21']?.lastMessageId).toBeNull()
  // Nobody was typing, nobody is mentioned and channel 21 is no conversation, so these maps must
  // remain the same objects and not merely equal ones.
  for (const key of ['users', 'communities', 'readStates', 'typing', 'voice', 'privateChannels'] as const) {
    expect(state()[key], key).toBe(before[key])
  }
})

test('a word such as "constructor" in an address finds no record, whichever code has changed the maps last', () => {
  // A map that inherits from Object.prototype yields a function for `constructor` and would be
  // kept by this filter.
  const found = () => [state().communities, state().channels, state().privateChannels].filter((map) => map.constructor)
  expect(found()).toEqual([])
  // The writes go through both routes, a direct change and events, and are aimed at a different
  // map each: channels, communities, then conversations, since 50 is one.
  changeGatewayState((change) => change.put('channels', '31', channelOf('12', '31')))
  apply('COMMUNITY_UPDATE', { id: '12', name: 'New name' })
  apply('CHANNEL_DELETE', { id: '50' })
  expect(found()).toEqual([])
})

test('mentions add up until the user writes or reads', () => {
  const mention = (id: string) =>
    apply('MESSAGE_CREATE', { id, channelId: '50', author: friend, mentionedUserIds: ['1'] })
  mention('901')
  mention('902')
  expect(state().readStates['50']).toEqual({ channelId: '50', lastReadMessageId: null, mentionCount: 2 })
  // The user's own message counts as reading up to it: the mention count falls from 2 to 0 and the
  // read position moves to 903.
  apply('MESSAGE_CREATE', { id: '903', channelId: '50', author: ME })
  expect(state().readStates['50']).toEqual({ channelId: '50', lastReadMessageId: '903', mentionCount: 0 })
  expect(state().privateChannels['50']?.lastMessageId).toBe('903')
})

test('unread notifications stay known when an event comes without their number', () => {
  const unread = { all: 3, mentions: 2, replies: 1, events: 0, system: 0 }
  apply('NOTIFICATIONS_READ', { readAt: '2026-06-01T12:00:00Z', unread })
  // Without a numeric `all`, the counts are taken as not sent, and those from the previous event
  // stay.
  apply('NOTIFICATION_DELETE', { id: '1', unread: {} as never })
  expect(state().unreadNotifications).toMatchObject(unread)
})

test('typing ends with the message, and blocked or muted people never type', () => {
  // The clock stands still at 1000 ms, so the indicator's end can be checked exactly: 1000 + 8000
  // = 9000.
  vi.useFakeTimers({ now: 1000 })
  apply('TYPING_START', { channelId: '21', userId: '2' })
  expect(state().typing).toEqual({ 21: { 2: 9000 } })
  apply('MESSAGE_CREATE', { id: '901', channelId: '21', author: friend })
  expect(state().typing['21']).toEqual({})
  useMutedUsersStore.setState({ ids: ['3'] })
  // User 2 is blocked through a relationship and user 3 muted through the separate list, so the
  // two events below test both reasons for ignoring someone.
  apply('RELATIONSHIP_ADD', { ...friendship, type: 'BLOCKED' })
  const before = state()
  apply('TYPING_START', { channelId: '21', userId: '2' })
  apply('TYPING_START', { channelId: '21', userId: '3' })
  expect(state()).toBe(before)
  vi.useRealTimers()
})

test('conversations keep their newest message and what an update leaves out', () => {
  // As text "99" sorts after "900", but as an id it is older, so the stored 900 must win. The
  // recipient comes without a username, which has to survive from the known user.
  apply('CHANNEL_UPDATE', { id: '50', type: 'DM', lastMessageId: '99', recipients: [{ id: '2', displayName: 'New' }] })
  expect(state().privateChannels['50']).toMatchObject({ lastMessageId: '900', communityId: null })
  expect(state().users['2']).toMatchObject({ displayName: 'New', username: 'user2' })
})

test('deleting a category frees its channels', () => {
  // Channel 21 sits in category 20; it must outlive the category and lose only its parent.
  apply('CHANNEL_DELETE', { id: '20', communityId: '10' })
  expect(state().channels['20']).toBeUndefined()
  expect(state().channels['21']).toMatchObject({ parentId: null })
})

test('the index of channels follows every kind of change', () => {
  const indexed = () => channelsOfCommunity(state().channels, '10')
  const stored = () => {
    const channels: Channel[] = []
    // A for...in loop also visits inherited keys, which Object.values would leave out of a layered
    // map.
    for (const id in state().channels) channels.push(state().channels[id]!)
    return channels.filter((channel) => channel.communityId === '10')
  }
  const untouched = channelsOfCommunity(state().channels, '12')
  for (const [event, data] of [
    ['MESSAGE_CREATE', { id: '901', channelId: '21', author: null }],
    ['CHANNEL_CREATE', channelOf('10', '23')],
    ['CHANNEL_UPDATE', channelOf('10', '23', { name: 'renamed' })],
    ['CHANNEL_DELETE', { id: '20' }],
    ['COMMUNITY_CREATE', communityOf('10', { channels: [channelOf('10', '24')] })],
  ] as const) {
    // Asking for the list before the event makes sure one exists for the old channels, so a stale
    // list would show up in the comparison.
    indexed()
    apply(event, data)
    expect(new Set(indexed()), event).toEqual(new Set(stored()))
    // Renaming a channel of community 10 must hand back the identical list for community 12.
    if (event === 'CHANNEL_UPDATE') expect(channelsOfCommunity(state().channels, '12')).toBe(untouched)
  }
})

describe('communities', () => {
  test('an update without a count keeps the people online', () => {
    // A count of 0 is treated as not given, so the 1 known before stays.
    apply('COMMUNITY_UPDATE', { id: '10', name: 'Yeni ad', onlineCount: 0 })
    expect(state().communities['10']).toMatchObject({ name: 'Yeni ad', onlineCount: 1, roleIds: ['10', '11'] })
  })

  test('leaving takes everything along, so that coming back finds nobody left behind in voice', () => {
    apply('COMMUNITY_DELETE', { id: '10' })
    expect(state().voice).not.toHaveProperty('22')
    expect(state().channels).toEqual({ 30: expect.anything() })
    expect(Object.keys(state().roles)).toEqual(['12'])
    expect(state()).toMatchObject({ communityOrder: ['12'], recordings: {} })
  })

  test('a deleted role leaves every member', () => {
    // The role is held in three places: the community's list, the user's own member entry and the
    // loaded members. This chunk fills the third, so that the deletion has something to remove
    // there.
    apply('COMMUNITY_MEMBERS_CHUNK', {
      communityId: '10',
      members: [memberOf('10', friend, { roleIds: ['11', '10'] })],
    })
    apply('COMMUNITY_ROLE_DELETE', { communityId: '10', roleId: '11' })
    expect(state().communities['10']).toMatchObject({ roleIds: ['10'], member: { roleIds: [] } })
    expect(state().members['10']?.['2']?.roleIds).toEqual(['10'])
  })

  test('members are counted once', () => {
    const count = () => state().communities['10']?.memberCount
    apply('COMMUNITY_MEMBER_ADD', memberOf('10', userOf('5')))
    // The second event for user 5 only brings a nickname, so the count goes from 2 to 3 once and
    // back to 2 on removal.
    apply('COMMUNITY_MEMBER_ADD', memberOf('10', userOf('5'), { nickname: 'Beş' }))
    expect(count()).toBe(3)
    apply('COMMUNITY_MEMBER_REMOVE', { communityId: '10', user: { id: '5' } })
    expect(count()).toBe(2)
    apply('COMMUNITY_MEMBER_UPDATE', memberOf('10', ME, { nickname: 'Ben' }))
    expect(state().communities['10']?.member.nickname).toBe('Ben')
  })
})

test('a person is in one voice channel at a time', () => {
  // The previous channel is deliberately wrong: user 2 is really in 22 and 50, and must leave both
  // whatever the event claims.
  apply('VOICE_STATE_UPDATE', { ...voiceOf('2', '23'), previousChannelId: '99', user: { id: '2', displayName: 'New' } })
  expect(state().voice).toMatchObject({ 22: {}, 50: {}, 23: { 2: { channelId: '23' } } })
  // toMatchObject tolerates extra keys, so being empty needs this stricter comparison.
  expect(state().voice['22']).toEqual({})
  expect(state().voice['23']?.['2']).not.toHaveProperty('previousChannelId')
  // A null channel means that the person has left voice.
  apply('VOICE_STATE_UPDATE', { ...voiceOf('2', '23'), channelId: null })
  expect(state().voice['23']).toEqual({})
})

test('USER_UPDATE of the user keeps the account fields that it lacks', () => {
  apply('READY', readyOf({ user: { ...ME, email: 'ada@example.com' }, settings: settingsOf() }))
  // This payload has no email, so the address from READY must be merged in rather than lost with
  // the old record.
  apply('USER_UPDATE', { ...ME, displayName: 'Ada L.' })
  expect(state().me).toMatchObject({ displayName: 'Ada L.', email: 'ada@example.com' })
})
