/*
 * Checks how a forum's posts are merged from loaded pages and stored threads, then filtered and
 * sorted, and what local storage keeps of layouts and drafts. The view cases share one set of
 * posts in which the stored copies differ from the loaded ones, so a result shows which copy won.
 * The storage tests use the real localStorage, which is emptied after each test.
 */
import type { Thread } from '@kelva/contract/records'
import { afterEach, expect, test, vi } from 'vitest'
import { type ForumSort, forumPostsView, type PostFilter } from './forumPosts'
import { loadForumDraft, loadForumLayout, saveForumDraft, saveForumLayout } from './forumStorage'

afterEach(() => {
  // The stub has to go first: the draft test leaves localStorage undefined, and clearing that
  // would throw.
  vi.unstubAllGlobals()
  localStorage.clear()
})

const post = (id: string, fields: Partial<Thread> = {}) =>
  ({
    id,
    parentId: '5',
    name: `Gönderi ${id}`,
    archived: false,
    appliedTags: [],
    messageCount: 0,
    lastMessageId: null,
    ...fields,
  }) as unknown as Thread

const ALL: PostFilter = { tag: null, search: '', archived: false }
const loaded = [post('9', { lastMessageId: '40', name: 'eski ad' }), post('10', { messageCount: 7 }), post('11')]
/**
 * Post 9 is newer here than in the loaded page, 12 and 13 are in no loaded page, and 14 belongs to
 * another forum. Post 11 is loaded but marked as deleted in view, so no case expects it.
 */
const stored = {
  9: post('9', { lastMessageId: '100', name: 'Işıklı mağara' }),
  12: post('12', { appliedTags: ['t'], lastMessageId: '99' }),
  13: post('13', { archived: true }),
  14: post('14', { parentId: '6' }),
}
const view = (filter: Partial<PostFilter>, sort: ForumSort = 'activity') =>
  forumPostsView(loaded, stored, '5', sort, { ...ALL, ...filter }, { 11: true }).map(({ id }) => id)

// The identifiers differ in length on purpose: compared as text, '99' would come before '100' and
// post 9 before 12. Under replies, 12 and 9 tie at 0, so the higher identifier goes first.
test.each<[string, Partial<PostFilter>, ForumSort, string[]]>([
  ['the last written in stand first, those nobody wrote in last', {}, 'activity', ['9', '12', '10']],
  ['identifiers are numbers', {}, 'new', ['12', '10', '9']],
  ['most replies first', {}, 'replies', ['10', '12', '9']],
  ['a post closed elsewhere is in the archive at once', { archived: true }, 'activity', ['13']],
  ['one tag', { tag: 't' }, 'activity', ['12']],
  ['the newest name is searched, without regard to Turkish letters', { search: 'ISIKLI MAG' }, 'activity', ['9']],
  ['the old name is gone', { search: 'eski' }, 'activity', []],
])('%s', (_, filter, sort, ids) => {
  expect(view(filter, sort)).toEqual(ids)
})

test('layouts are remembered for each forum; a gallery is a grid', () => {
  saveForumLayout('1', 'list')
  saveForumLayout('2', 'grid')
  // Forum 3 has no stored layout and takes its default, where gallery becomes grid; forum 4 has
  // neither and falls back to list.
  expect(['1', '2', '3', '4'].map((id) => loadForumLayout(id, id === '4' ? null : 'gallery'))).toEqual([
    'list',
    'grid',
    'grid',
    'list',
  ])
})

test('a draft comes back, a blank one is forgotten, and what cannot be read or stored is none', () => {
  const draft = { title: 'Başlık', tags: ['t'], body: '' }
  expect(saveForumDraft('1', draft)).toBe(true)
  expect(loadForumDraft('1')).toEqual(draft)
  expect(saveForumDraft('1', { title: ' ', tags: [], body: '\n' })).toBe(false)
  expect(localStorage).toHaveLength(0)

  // Each field is checked by itself, so a title and tags of the wrong type do not cost the writer
  // the body.
  localStorage.setItem('kelva.forumDraft.1', '{"title":5,"tags":"t","body":"metin"}')
  expect(loadForumDraft('1')).toEqual({ title: '', tags: [], body: 'metin' })
  vi.stubGlobal('localStorage', undefined)
  expect(saveForumDraft('1', draft)).toBe(false)
})
