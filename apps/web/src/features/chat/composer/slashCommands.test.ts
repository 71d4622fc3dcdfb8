import { parseMarkdown } from '@kelva/contract/markup'
import { expect, test } from 'vitest'
import { applyMentionMap } from './mentionMap'
import { parseSlashCommand, SLASH_COMMANDS, type SlashCommand } from './slashCommands'

const map = { '@Ali_x': '<@1>', ':ka_lp:': '<:ka_lp:12>' }
const parse = (text: string) => parseSlashCommand(text, SLASH_COMMANDS, (plain) => applyMentionMap(plain, map))

test.each<[string, SlashCommand | null]>([
  ['/nick  Kaptan ', { kind: 'nick', nickname: 'Kaptan' }],
  ['/nick', { kind: 'nick', nickname: null }],
  ['/anket Nerede\nbuluşalım?', { kind: 'poll', question: 'Nerede\nbuluşalım?' }],
  ['/gif @Ali_x', { kind: 'gif', query: '@Ali_x' }],
  ['/me', { kind: 'unknown' }],
  ['/constructor', { kind: 'unknown' }],
  // A capital I is a dotless ı, as everywhere.
  ['/NICK x', { kind: 'unknown' }],
  ['/ selam', null],
  ['/', null],
  ['/usr/bin', null],
])('%j is read as %j', (text, command) => {
  expect(parse(text)).toEqual(command)
})

test('a command that is not offered here is unknown', () => {
  expect(parseSlashCommand('/davet', ['shrug'])).toEqual({ kind: 'unknown' })
})

test.each([
  ['/SHRUG', [{ type: 'text', value: '¯\\_(ツ)_/¯' }]],
  [
    '/shrug @Ali_x',
    [
      { type: 'userMention', id: '1' },
      { type: 'text', value: ' ¯\\_(ツ)_/¯' },
    ],
  ],
  [
    '/me a_b_ @Ali_x',
    [
      {
        type: 'em',
        children: [
          { type: 'text', value: 'a_b_ ' },
          { type: 'userMention', id: '1' },
        ],
      },
    ],
  ],
  [
    '/me :ka_lp: *iyi* haber',
    [
      {
        type: 'em',
        children: [
          { type: 'customEmoji', animated: false, name: 'ka_lp', id: '12' },
          { type: 'text', value: ' *iyi* haber' },
        ],
      },
    ],
  ],
  [
    '/spoiler a||b @Ali_x',
    [
      {
        type: 'spoiler',
        children: [
          { type: 'text', value: 'a||b ' },
          { type: 'userMention', id: '1' },
        ],
      },
    ],
  ],
  [
    '/spoiler https://harita.test/a||b gizli',
    [
      {
        type: 'spoiler',
        children: [
          { type: 'autolink', url: 'https://harita.test/a%7C%7Cb' },
          { type: 'text', value: ' gizli' },
        ],
      },
    ],
  ],
])('%s shows what was meant, and mentions whom it names', (text, children) => {
  const command = parse(text)
  expect(command?.kind === 'send' && parseMarkdown(command.content)).toEqual([{ type: 'paragraph', children }])
})
