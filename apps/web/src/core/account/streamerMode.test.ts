import { expect, test } from 'vitest'
import { maskEmail, maskInviteLink } from './streamerMode'

test.each([
  ['https://a.b/invite/abcd?x=1', 'https://a.b/invite/••••••?x=1'],
  ['https://a.b/invite/abcdefgh', 'https://a.b/invite/••••••••'],
  ['abcdefgh', '••••••••'],
  ['a.b/invite/', '•'.repeat(11)],
])('%s is shown as %s', (text, masked) => {
  expect(maskInviteLink(text)).toBe(masked)
})

test.each([
  ['ad@posta.example', '•••@posta.example', '••••@••••••••••'],
  ['a.very.long.name@x.io', '••••••••@x.io', '••••@••••'],
  ['a@b@c.example', '•••@c.example', '••••@•••••••••'],
  ['noaddress', '••••••••@', '••••@••••'],
])('%s is shown as %s, or as %s to an audience', (address, masked, hidden) => {
  expect([maskEmail(address), maskEmail(address, true)]).toEqual([masked, hidden])
})
