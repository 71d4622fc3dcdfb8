/*
 * Pins what the overview and profile drafts send to the server, and which tags and links they
 * accept. Each case hands plain values to a function and compares the whole result, so nothing is
 * rendered or requested.
 */
import { expect, test } from 'vitest'
import { buildOverviewPatch } from './overview/overviewDraft'
import { addCommunityTag, buildProfilePatch, checkCommunityLink } from './profile/profileDraft'

test('a save sends what was changed, and pictures as the server takes them', () => {
  const set = { kind: 'set', attachmentId: '7', preview: 'blob:x' } as const
  expect(buildOverviewPatch({ description: ' a ', icon: set, banner: { kind: 'remove' } })).toEqual({
    description: 'a',
    iconAttachmentId: '7',
    bannerAttachmentId: null,
  })
  // The two nulls differ: for the rules channel null is a value to send, while a null icon adds
  // nothing to the patch. Removing a picture takes the kind "remove", as above.
  expect(buildOverviewPatch({ name: ' Ad ', rulesChannelId: null, icon: null })).toEqual({
    name: 'Ad',
    rulesChannelId: null,
  })
  const links = [{ label: ' Site ', url: ' HTTPS://a.example ' }]
  // The long description keeps its outer spaces, unlike the short one, and the category
  // "from-later" is not sent.
  expect(buildProfilePatch({ longDescription: ' a ', category: 'from-later', links })).toEqual({
    longDescription: ' a ',
    links: [{ label: 'Site', url: 'HTTPS://a.example' }],
  })
})

// Letters are compared by Turkish case: IŞIK repeats ışık and İZ repeats iz, but IZ becomes ız and
// is new. The limit of 24 characters counts without the # and the spaces.
test.each([
  [['a'], ' #Strateji ', { tags: ['a', 'Strateji'] }],
  [['a'], ` #${'x'.repeat(24)}`, { tags: ['a', 'x'.repeat(24)] }],
  [['a'], 'x'.repeat(25), { error: 'tooLong' }],
  [['a'], ' # ', { error: 'empty' }],
  [['ışık', 'iz'], 'IŞIK', { error: 'duplicate' }],
  [['ışık', 'iz'], 'İZ', { error: 'duplicate' }],
  [['ışık', 'iz'], 'IZ', { tags: ['ışık', 'iz', 'IZ'] }],
  [['a', 'b', 'c', 'd', 'e'], 'f', { error: 'full' }],
])('to %j the tag "%s" gives %j', (tags, typed, result) => {
  expect(addCommunityTag(tags, typed)).toEqual(result)
})

test.each([
  ['Site', 'https://a.example', {}],
  ['', 'https://', { label: 'required', url: 'invalid' }],
  ['x'.repeat(41), 'mailto:a@b.example', { label: 'tooLong', url: 'invalid' }],
  ['Site', 'a.example', { url: 'invalid' }],
  ['Site', 'javascript://a%0aalert(1)', { url: 'invalid' }],
])('the link "%s" to %s has the problems %j', (label, url, problems) => {
  expect(checkCommunityLink({ label, url })).toEqual(problems)
})
