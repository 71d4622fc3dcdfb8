/*
 * Checks the rules behind two forms without drawing them: when a request for access is complete
 * and what it sends, and which fields a search sends for each kind. The table lays a few fields
 * over empty defaults, so a row shows just what its rule needs.
 */
import { expect, test } from 'vitest'
import { GRANT_FORM_DEFAULTS, toGrantRequest } from './grantRequest'
import { CONTENT_SEARCH_DEFAULTS, searchQuery, startSearch } from './search'

const reason = ' Doğrulama '
const at = '2027-01-01T12:30'
/**
 * The field holds a local time without a zone. The expected value is converted in the same way, so
 * the test holds in any time zone.
 */
const instant = new Date(at).toISOString()

test.each([
  ['a report says what and why', { reportId: '7' }, { reportId: '7' }],
  ['an official number needs a message', { legalReference: '2027/1' }, null],
  [
    'or a conversation and a moment',
    { legalReference: ' 2027/1 ', channelId: '5', at },
    { channelId: '5', at: instant, legalReference: '2027/1' },
  ],
  ['half a date is no moment', { legalReference: '2027/1', channelId: '5', at: '' }, null],
  ['a message needs a reason in law', { messageId: '3', legalReference: 'x' }, null],
  [
    'a message comes before the moment that stays typed',
    { messageId: '3', channelId: '5', at, reportId: '7' },
    { messageId: '3', reportId: '7' },
  ],
])('access can be requested when the form is complete: %s', (_, fields, body) => {
  expect(toGrantRequest({ ...GRANT_FORM_DEFAULTS, reason, ...fields })).toEqual(
    body && { ...body, reason: 'Doğrulama' },
  )
  // Each row is tried again with a reason that has three characters only with its space. Trimmed
  // to two, it must be refused.
  expect(toGrantRequest({ ...GRANT_FORM_DEFAULTS, reason: 'ab ', ...fields })).toBeNull()
})

test('a repeated search is a new one, and sends only the fields of its kind', () => {
  const form = { ...CONTENT_SEARCH_DEFAULTS, user: ' ece ', community: 'Kuzey', channel: '5' }
  const [first, second] = [startSearch(form), startSearch(form)]
  expect(second.run).toBeGreaterThan(first.run)
  expect(searchQuery(first)).toMatchObject({ user: 'ece', community: 'Kuzey', channel: '5' })
  // Communities have an owner but no place, so the user stays while community and channel become
  // null, although both are still in the form.
  expect(searchQuery({ ...first, kind: 'communities' })).toMatchObject({ user: 'ece', community: null, channel: null })
  expect(searchQuery({ ...first, kind: 'profiles' })).toMatchObject({ user: null })
})
