import { expect, test } from 'vitest'
import { opaqueHexColor } from './statusBar'
import { parseWebLink } from './webLinks'

const open = (link: string) => parseWebLink(link, 'https://kelva.example')

test('a link to the web application opens its page in the app', () => {
  expect(open('https://kelva.example/messages/5?at=9#end')).toBe('/messages/5?at=9')
})

test.each([
  'https://kelva.example/Invite/ab',
  'https://kelva.example/settings/account',
  'https://kelva.example/c/',
  'https://kelva.example/c//1',
  'https://kelva.example.evil/c/1',
  'https://kelva.example:444/c/1',
  'https://me@kelva.example/c/1',
  'http://kelva.example/c/1',
  `https://kelva.example/c/${'1'.repeat(490)}`,
  '/c/1',
])('%s is left alone', (link) => expect(open(link)).toBeNull())

test.each([
  ['rgb(13, 11, 51)', '#0D0B33'],
  ['rgba(300, 0, 0, 1)', '#FF0000'],
  ['rgb(1 2 3 / 100%)', '#010203'],
  ['rgba(1, 2, 3, 0.5)', null],
  ['rgb(1 2 3 / 50%)', null],
  ['color(srgb 1 0 0)', null],
])('the status bar takes %s as %s', (color, hex) => expect(opaqueHexColor(color)).toBe(hex))
