import type { Channel } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { channelOf } from '../../../core/realtime/fixtures'
import { type ChannelSettingsDraft, channelDraft, channelPatch, slowModeChoices } from './channelDraft'

type Case = [string, Partial<Channel>, Partial<ChannelSettingsDraft>, object]

test.each<Case>([
  ['names of text channels get their stored form', {}, { name: 'Genel Sohbet' }, { name: 'genel-sohbet' }],
  ['those of voice channels keep theirs', { type: 'VOICE' }, { name: ' Genel Sohbet ' }, { name: 'Genel Sohbet' }],
  ['capitals change nothing', { name: 'genel' }, { name: 'GENEL' }, {}],
  ['a name without letters is never sent', {}, { name: '!!!' }, {}],
  ['an unusual name stays while other fields change', { name: '✨ Genel' }, { nsfw: true }, { nsfw: true }],
  ['a topic can be emptied', { topic: 'Selam' }, { topic: '' }, { topic: '' }],
  ['a missing topic is an empty one', { topic: null }, { topic: '' }, {}],
  ['categories have a name only', { type: 'CATEGORY' }, { name: 'Bilgi', nsfw: true, topic: 'x' }, { name: 'Bilgi' }],
  ['voice has no topic', { type: 'STAGE' }, { topic: 'x', userLimit: 5 }, { userLimit: 5 }],
  [
    'a forum without a default reaction',
    { type: 'FORUM', defaultReactionEmoji: '👍' },
    { defaultReactionEmoji: '', forumRequireTag: true },
    { defaultReactionEmoji: null, forumRequireTag: true },
  ],
])('%s', (_, fields, edits, body) => {
  const channel = channelOf('5', '51', fields)
  expect(channelPatch(channel, { ...channelDraft(channel), ...edits })).toEqual(body)
})

test('a slow mode that is no choice can stay as it is', () => {
  expect(slowModeChoices(45)).toEqual([0, 5, 10, 15, 30, 45, 60, 120, 300, 600, 900, 1800, 3600, 7200, 21_600])
})
