/*
 * Covers which drafts pass the check, what is sent, and when a stored address survives a new
 * handle.
 */
import { expect, test } from 'vitest'
import { checkConnectionDraft, connectionBody, storedAddress } from './connectionDraft'

const draft = (handle: string, url = '') => ({ handle, url, showOnProfile: true })

// Blanks around a handle or an address do no harm, and a blank address is no problem, but a blank
// handle is.
test.each([
  [draft('  '), 'handleRequired'],
  [draft('a'.repeat(65)), 'handleRequired'],
  [draft('deniz', 'http://github.com/deniz'), 'urlInvalid'],
  [draft('deniz', ' https://github.com/deniz '), undefined],
  [draft(' deniz ', '  '), undefined],
])('%o: %s', (values, problem) => {
  expect(checkConnectionDraft('github', values)).toBe(problem)
})

test('an address that was not entered is not sent, so that the server creates one', () => {
  expect(connectionBody(draft(' deniz ', ' '))).toEqual({ handle: 'deniz', showOnProfile: true })
})

// The first address counts as ending with deniz, since case, the last slash and the @ of the
// handle are ignored.
test.each([
  ['another account is not linked to the former one', 'https://www.youtube.com/@Deniz/', '@ece', ''],
  [
    'the same account keeps its address',
    'https://www.youtube.com/@Deniz/',
    '@deniz ',
    'https://www.youtube.com/@Deniz/',
  ],
  ['an address of its own stays', 'https://deniz.example/blog', 'ece', 'https://deniz.example/blog'],
])('%s', (_, url, newHandle, address) => {
  expect(storedAddress({ handle: '@deniz', url }, newHandle)).toBe(address)
})
