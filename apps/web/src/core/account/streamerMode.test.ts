import { expect, test } from 'vitest'
import { maskInviteLink } from './streamerMode'

test.each([
  ['https://a.b/invite/abcd?x=1', 'https://a.b/invite/••••••?x=1'],
  ['https://a.b/invite/abcdefgh', 'https://a.b/invite/••••••••'],
  ['abcdefgh', '••••••••'],
  ['a.b/invite/', '•'.repeat(11)],
])('%s is shown as %s', (text, masked) => {
  expect(maskInviteLink(text)).toBe(masked)
})
