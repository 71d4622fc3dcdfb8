import type { ProfilePatch } from '@kelva/contract/userSettings'
import { expect, test } from 'vitest'
import {
  bannerAfterScene,
  type ImageChanges,
  type ProfileDraft,
  profilePatch,
  profileProblems,
  withTag,
} from './profileDraft'

const base: ProfileDraft = {
  displayName: 'Ada',
  pronouns: '',
  bio: 'Merhaba',
  accentColor: null,
  tags: ['Oyun'],
  bannerArt: 'aurora',
}
const NONE: ImageChanges = { avatar: null, banner: null }
const uploaded = { kind: 'set', attachmentId: '9', preview: 'blob:x' } as const

test.each<[string, Partial<ProfileDraft>, Partial<ImageChanges>, ProfilePatch]>([
  ['blanks around the name change nothing', { displayName: ' Ada ' }, {}, {}],
  ['a text about oneself keeps its blanks', { bio: 'Merhaba ' }, {}, { bio: 'Merhaba ' }],
  ['the order of tags counts', { tags: [' Film ', '', 'Oyun'] }, {}, { tags: ['Film', 'Oyun'] }],
  ['a scene alone', { bannerArt: 'dusk' }, {}, { bannerArt: 'dusk' }],
  ['an upload wins over a scene', { bannerArt: 'dusk' }, { banner: uploaded }, { bannerAttachmentId: '9' }],
  ['a picture is taken away', {}, { avatar: { kind: 'remove' } }, { avatarAttachmentId: null }],
])('%s', (_, edits, images, patch) => {
  expect(profilePatch(base, { ...base, ...edits }, { ...NONE, ...images })).toEqual(patch)
})

test('choosing the stored scene removes the uploaded banner; another scene only drops a new upload', () => {
  const own = { bannerUrl: '/b.png', bannerArt: 'aurora' }
  expect(bannerAfterScene('aurora', own, null)).toEqual({ kind: 'remove' })
  expect(bannerAfterScene('dusk', own, uploaded)).toBeNull()
  expect(bannerAfterScene('aurora', { ...own, bannerUrl: null }, uploaded)).toBeNull()
})

test.each([
  ['  ışık   gecesi ', ['IŞIK GECESİ'], ['IŞIK GECESİ']],
  ['yeni', ['a', 'b', 'c', 'd', 'e'], ['a', 'b', 'c', 'd', 'e']],
  ['x'.repeat(30), [], ['x'.repeat(24)]],
  [' uzun   yol ', ['Film'], ['Film', 'uzun yol']],
])('adding "%s" to %j', (typed, tags, result) => {
  expect(withTag(tags, typed)).toEqual(result)
})

test('values that cannot be saved are named', () => {
  const broken = { ...base, displayName: '  ', bio: 'x'.repeat(191), accentColor: '#12', tags: ['x'.repeat(25)] }
  expect(profileProblems(broken)).toEqual(['displayName', 'bio', 'accentColor', 'tags'])
  expect(profileProblems(base)).toEqual([])
  expect(profileProblems({ ...base, displayName: '\u3164 \u200d' })).toEqual(['displayName'])
})
