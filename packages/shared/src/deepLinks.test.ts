import { expect, test } from 'vitest'
import { parseDeepLink } from './deepLinks'

test.each([
  ['kelva://invite/Ab-12', '/invite/Ab-12'],
  ['KELVA:INVITE/Ab12?from=mail#top', '/invite/Ab12'],
  ['kelva:///C/12//34/', '/c/12/34'],
  ['kelva:c/12/34/56', '/c/12/34/56'],
  ['kelva:u/ada.l_1', '/u/ada.l_1'],
  ['kelva:%63/12', '/c/12'],
])('%s opens %s', (link, path) => expect(parseDeepLink(link)).toBe(path))

test.each([
  ['another scheme', 'https://kelva.example/invite/ab12'],
  ['no kind', 'kelva:'],
  ['an unknown kind', 'kelva:settings/account'],
  ['the name of an inherited property', 'kelva:constructor/ab'],
  ['nothing after the kind', 'kelva:c/'],
  ['a fourth piece', 'kelva:c/1/2/3/4'],
  ['a message that is no number', 'kelva:c/1/2/x'],
  ['a short invite code', 'kelva:invite/a'],
  ['a long invite code', `kelva:invite/${'a'.repeat(33)}`],
  ['an encoded slash', 'kelva:c/1%2F2'],
  ['a way up', 'kelva:u/..'],
  ['a broken escape', 'kelva:c/%E0%A4%A'],
  ['more than 512 characters', `kelva:c/1?${'x'.repeat(503)}`],
])('refuses %s', (_, link) => expect(parseDeepLink(link)).toBeNull())
