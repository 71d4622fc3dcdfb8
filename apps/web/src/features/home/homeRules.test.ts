/*
 * Tests the home page's rules without rendering anything: each takes plain records and checks the
 * text, address, style or order that comes out. Texts are compared in Turkish, so tests that need
 * them first wait for the translations. The shared community, channel and actor are combined into
 * items with just the fields that a rule reads, hence the casts.
 */
import type { HomeConversation, HomeFeedItem, HomeRecentCommunity } from '@kelva/contract/home'
import type { RelationshipType, User, UserPresence } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import type { GatewayState } from '../../core/realtime/store'
import { ensureNamespaces, i18n, i18nReady } from '../../core/texts/i18n'
import { activeNowStyle } from './activeNow'
import { conversationRoute, formatConversationTime } from './conversationPlace'
import { feedItemRoute } from './feed'
import { homeSummaryLines } from './homeSummary'
import { onlineFriendsSelector } from './onlineFriends'
import { recentActivityLine } from './recentActivity'

/**
 * The `home` texts are a namespace loaded separately, and without waiting for it `t` could not
 * give the expected sentences.
 */
const homeText = async () => {
  await i18nReady
  await ensureNamespaces(['home'])
  return i18n.getFixedT('tr')
}

test('the header names the first two things that are new', async () => {
  const t = await homeText()
  const nothing = { mentions: 0, eventsToday: 0, unreadDms: 0, pendingFriendRequests: 0 }
  expect(homeSummaryLines(nothing, t)).toEqual([])
  // Today's events stay at 0 and must not use up one of the two places. The friend request comes
  // third and is cut off.
  const waiting = { ...nothing, mentions: 2, unreadDms: 3, pendingFriendRequests: 1 }
  expect(homeSummaryLines(waiting, t)).toEqual(['2 yeni bahsedilme', '3 okunmamış DM'])
})

/**
 * Ten minutes after midnight on a Wednesday, to show that calendar days count and not hours: 23:59
 * is only eleven minutes ago, yet already yesterday. 25 March is six days back and still a weekday
 * name, while 24 March is seven days back and becomes a date.
 */
const NOW = new Date(2027, 2, 31, 0, 10).getTime()
test.each([
  ['a moment ago', new Date(2027, 2, 31, 0, 5), '00:05', '00:05'],
  ['shortly before midnight', new Date(2027, 2, 30, 23, 59), 'Dün', 'Yesterday'],
  ['within a week', new Date(2027, 2, 25, 12), 'Per', 'Thu'],
  ['earlier', new Date(2027, 2, 24, 12), '24 Mar', 'Mar 24'],
])('conversations show when somebody wrote last: %s', (_, at, tr, en) => {
  expect([formatConversationTime(at.getTime(), NOW, 'tr'), formatConversationTime(at.getTime(), NOW, 'en')]).toEqual([
    tr,
    en,
  ])
})

const community = { id: '1', slug: 'mavi', name: 'Mavi', iconUrl: null, iconArt: null, verified: false }
/**
 * It has a parent in every case, so the parent alone must not turn a plain or voice channel into a
 * thread.
 */
const channel = { id: '5', name: 'genel', parentId: '4' }
const actor = { id: '7', username: 'ada' } as User

test.each([
  ['dm', null, '/messages/5'],
  ['thread', community, '/c/1/4/threads/5'],
  ['channel', community, '/c/1/5'],
])('a conversation of kind %s opens where it is', (kind, where, expected) => {
  expect(conversationRoute({ kind, community: where, channel } as HomeConversation)).toBe(expected)
})

// The rows without a community, channel or actor cover the fallbacks: a mention then leads
// nowhere, while events and friends still have a page of their own. `constructor` stands for an
// unknown kind, which gives null although an actor is there.
test.each<[Partial<HomeFeedItem>, string | null]>([
  [{ kind: 'mention', community, channel: { ...channel, type: 'THREAD_PUBLIC' } }, '/c/1/4/threads/5'],
  [{ kind: 'voice_join', community, channel: { ...channel, type: 'VOICE' } }, '/c/1/5'],
  [{ kind: 'reply', actor, channel: { ...channel, type: 'DM' } }, '/messages/5'],
  [{ kind: 'stream_start', actor }, '/u/ada'],
  [{ kind: 'mention' }, null],
  [{ kind: 'invite', community }, '/discover/c/mavi'],
  [{ kind: 'event_live', community, event: { id: '9', name: 'Gece' } }, '/c/1/events/9'],
  [{ kind: 'event_starting' }, '/events'],
  [{ kind: 'friend_accepted' }, '/friends'],
  [{ kind: 'constructor', actor }, null],
])('items of the feed lead to their subject: %o', (item, expected) => {
  expect(feedItemRoute(item as HomeFeedItem)).toBe(expected)
})

test('an activity without a style of its own offers to write a message', () => {
  const activity = (type: 'listening' | 'watching') => ({ type, name: '' })
  expect(activeNowStyle({ kind: 'listening', activity: activity('listening') })).toMatchObject({ art: 'aurora' })
  expect(activeNowStyle({ kind: 'watching', activity: activity('watching') })).toMatchObject({ icon: 'video' })
  // An inherited property name must be treated as an unknown kind. With no activity given, the
  // type counts as `custom`, which brings the sparkle.
  expect(activeNowStyle({ kind: 'toString' })).toEqual({
    kind: 'playing',
    call: 'message',
    art: 'ocean',
    icon: 'sparkle',
  })
})

test('a community shows its most interesting news', async () => {
  const t = await homeText()
  // The asterisks are markup and must be gone from the line.
  const latest = { authorName: 'Ada', text: '**Selam**' }
  const recent: HomeRecentCommunity = { community, newAnnouncement: false, latest, unread: false, mentionCount: 0 }
  expect(recentActivityLine(recent, t)).toBe('Ada: Selam')
  expect(recentActivityLine({ ...recent, newAnnouncement: true }, t)).toBe('Yeni duyuru yayınlandı')
  // The same record serves as voice and as unread channel, since both have a channel name and a
  // count. The expected text shows that voice wins.
  const voice = { channel: { name: 'Lobi' }, count: 2 }
  expect(recentActivityLine({ ...recent, voice, topUnread: voice }, t)).toBe('Lobi odasında 2 kişi')
})

test('active friends come first; strangers change nothing', () => {
  const relationship = (id: string, displayName: string, type: RelationshipType) => ({
    [id]: { type, since: '', user: { id, displayName } as User },
  })
  const presence = (userId: string, activity?: string): Record<string, UserPresence> => ({
    [userId]: {
      userId,
      status: 'online',
      activities: activity ? [{ type: 'playing', name: activity }] : [],
      customStatus: null,
    },
  })
  // Ali is online but only a pending request, and Can is a friend without a presence, so neither
  // may be listed.
  const state = {
    users: {},
    relationships: {
      ...relationship('1', 'Çağla', 'FRIEND'),
      ...relationship('2', 'Demir', 'FRIEND'),
      ...relationship('3', 'Zeki', 'FRIEND'),
      ...relationship('4', 'Ali', 'PENDING_IN'),
      ...relationship('5', 'Can', 'FRIEND'),
    },
    presences: { ...presence('1'), ...presence('2'), ...presence('3', 'Satranç'), ...presence('4') },
  } as unknown as GatewayState
  const select = onlineFriendsSelector()
  const friends = select(state)
  // Zeki comes first for his activity although his name sorts last; the other two follow by name.
  expect(friends.map(({ user }) => user.displayName)).toEqual(['Zeki', 'Çağla', 'Demir'])
  // The presences are a new object here, so the selector has to compare friend by friend. `toBe`
  // demands the very same array, because a new one would render the store hook's users again.
  expect(select({ ...state, presences: { ...state.presences, ...presence('9') } })).toBe(friends)
})
