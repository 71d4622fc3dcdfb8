/*
 * Tests the logic behind the emoji picker: quick reactions, stored preferences, reaction keys, GIF
 * addresses, locks on community emoji and the side where the picker opens. Some tests go through
 * the real session, gateway and preference stores and localStorage, so what they set there
 * outlives them.
 */
import type { Emoji, User } from '@kelva/contract/records'
import { expect, test, vi } from 'vitest'
import { useSessionStore } from '../../../core/account/session'
import { API_BASE_URL } from '../../../core/host/config'
import { isGifUrl } from '../../../core/markup/gifUrl'
import { messagePlainText } from '../../../core/markup/plainText'
import { channelOf, communityOf, ME, memberOf, readyOf, roleOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { roomiestSide } from './anchorPlace'
import { selectCommunityEmoji } from './communityEmoji'
import { quickReactions, useEmojiPrefsStore } from './emojiPrefs'
import { parseReactionKey, reactionKey } from './reactionKeys'

// Gaps are filled from the usual three without repeating one: 😂 and 🎉 are joined by 🔥, and the
// limit of three is reached. An entry without a character is skipped, and 👍🏽 counts as a different
// character from 👍.
test.each([
  [[], ['🔥', '😂', '👍']],
  [
    ['😂', null, '🎉'],
    ['😂', '🎉', '🔥'],
  ],
  [
    ['👍🏽', '👍'],
    ['👍🏽', '👍', '🔥'],
  ],
])('after %j the quick reactions are %j', (recents, quick) => {
  expect(
    quickReactions(recents.map((native, id) => ({ id: String(id), name: 'x', native: native ?? undefined }))),
  ).toEqual(quick)
})

test('two people who share a browser have favourites of their own', () => {
  const favoritesOf = (id: string) => {
    // The change of user has to make the preference store load again, so the favourites are read
    // only after it.
    useSessionStore.setState({ me: { id } as User })
    return useEmojiPrefsStore.getState().favorites
  }
  favoritesOf('1')
  useEmojiPrefsStore.getState().toggleFavorite('kalp')
  // Going back to user 1 shows that the favourite was stored for that user, not merely cleared by
  // the switch.
  expect([favoritesOf('2'), favoritesOf('1')]).toEqual([[], ['kalp']])
})

test('preferences survive the page; what is damaged counts as absent', async () => {
  const recents = [{ id: 'a', name: 'a' }, { name: 'kimliksiz' }, null]
  localStorage.setItem('kelva.emoji', JSON.stringify({ recents, favorites: ['x', 3], skinTone: 7 }))
  // The store reads localStorage while its module is evaluated, so a fresh copy has to be imported
  // after the damaged data is in place.
  vi.resetModules()
  const { useEmojiPrefsStore } = await import('./emojiPrefs')
  const prefs = () => useEmojiPrefsStore.getState()
  expect(prefs()).toMatchObject({ recents: [{ id: 'a' }], favorites: ['x'], skinTone: 0 })
  // Picks 0 to 37 overflow the limit of 36 and leave 37 down to 2. The last two picks are 0 and 1
  // again, which go to the front, so the list starts with 1, 0, 37.
  for (let pick = 0; pick < 40; pick++) prefs().use({ id: String(pick % 38), name: 'x' })
  expect(
    prefs()
      .recents.map(({ id }) => id)
      .slice(0, 3),
  ).toEqual(['1', '0', '37'])
  expect(JSON.parse(localStorage.getItem('kelva.emoji')!).recents).toHaveLength(36)
})

// A name needs at least two characters, so x:42 is not split into name and id but kept whole as a
// native key.
test.each([
  ['gg:42', { name: 'gg', id: '42' }],
  ['x:42', { native: 'x:42' }],
  ['👍🏼', { native: '👍🏼' }],
])('the reaction %s is read and written alike', (key, emoji) => {
  expect(parseReactionKey(key)).toEqual(emoji)
  expect(reactionKey({ name: '', id: '', ...emoji })).toBe(key)
})

test.each([
  [' {api}/api/v1/gifs/media/abc.def.gif ', true],
  ['{api}/api/v1/gifs/media/abc.def.gif?x=1', false],
  ['{api}/api/v1/gifs/media/../abc.def.gif', false],
  ['{api}/api/v1/gifs/media/abcxdefxgif', false],
  ['https://evil.test/api/v1/gifs/media/abc.def.gif', false],
  ['bak {api}/api/v1/gifs/media/abc.def.gif', false],
])('%s as a GIF message: %s', (text, isGif) => {
  const message = text.replace('{api}', API_BASE_URL)
  expect(isGifUrl(message)).toBe(isGif)
  // The plain text has to agree with the check: exactly the messages that count as a GIF are
  // reduced to that word.
  expect(messagePlainText(message).trim() === 'GIF').toBe(isGif)
})

const emojiOf = (id: string, roleIds: string[] = []): Emoji => ({
  id,
  name: `e${id}`,
  url: `/${id}.png`,
  animated: false,
  roleIds,
})

test('emoji of other communities and other roles are locked where they are not allowed', () => {
  const here = communityOf('5', {
    emojis: [emojiOf('1'), emojiOf('2', ['77'])],
    roles: [roleOf('5', { isEveryone: true, permissions: '1' })],
    channels: [channelOf('5', '61')],
    member: memberOf('5', ME),
  })
  const elsewhere = communityOf('6', { emojis: [emojiOf('3')] })
  const { apply } = useGatewayStore.getState()
  apply('READY', readyOf({ communities: [elsewhere, here] }))
  const offered = (communityId?: string, channelId?: string) =>
    selectCommunityEmoji(useGatewayStore.getState(), communityId, channelId)
  const locks = (communityId?: string, channelId?: string) =>
    offered(communityId, channelId).flatMap(({ emojis }) =>
      emojis.map(({ id, locked }) => `${id}${locked ? ' locked' : ''}`),
    )

  // The given community moves to the front although READY listed it second. c:2 is locked because
  // the member lacks role 77, c:3 because the permissions in channel 61 do not include emoji from
  // elsewhere.
  expect(locks('5', '61')).toEqual(['c:1', 'c:2 locked', 'c:3 locked'])
  // Without a channel there is no permission to check, so c:3 is free, while the missing role
  // still locks c:2.
  expect(locks()).toEqual(['c:3', 'c:1', 'c:2 locked'])
  // A message that arrives must not create thousands of entries again.
  const before = offered('5', '61')
  apply('CHANNEL_UPDATE', channelOf('5', '61', { lastMessageId: '999' }))
  // toBe compares identity: a channel update leaves the emoji array, name and roles alone, so the
  // cached section itself must come back.
  expect(offered('5', '61')[0]).toBe(before[0])
})

// The picker needs a room of 452 after 16 for margins. An anchor at top 600 leaves 584 above; one
// at top 100 leaves only 84 there, but 900 - 140 - 16 = 744 below.
test.each([
  [{ top: 600, bottom: 640, left: 900, right: 940 }, 'top'],
  [{ top: 100, bottom: 140, left: 900, right: 940 }, 'bottom'],
])('the picker opens where it fits: %j', (edges, side) => {
  vi.stubGlobal('innerWidth', 1440)
  vi.stubGlobal('innerHeight', 900)
  expect(roomiestSide(edges as DOMRect).side).toBe(side)
  // Nothing fits now: 184 above, 204 below and 460 - 16 = 444 at either side. The most room wins,
  // and left beats right in the tie because it comes first.
  vi.stubGlobal('innerHeight', 460)
  expect(roomiestSide({ top: 200, bottom: 240, left: 900, right: 940 } as DOMRect).side).toBe('left')
  vi.unstubAllGlobals()
})
