/*
 * Pins down the trees that the markup parser builds and what is read out of them afterwards. The
 * cases are mostly table rows of a title, a source text and the expected nodes, written with small
 * builders and compared by structure. Block cases go through `parseMarkdown`; inline cases call
 * `parseInline` directly, so no paragraph surrounds their nodes. The remaining tests bound the
 * time for long repetitive texts and check collected mentions, the plain text made for the web app
 * and the choice of large emoji.
 */
import { describe, expect, test } from 'vitest'
import { messagePlainText } from '../../../apps/web/src/core/markup/plainText'
import { extractMentions, isJumboEmoji, type MarkdownInline, parseInline, parseMarkdown } from './markup'

/**
 * The parser joins neighbouring text into one node, so an expected list does not hold two of these
 * side by side.
 */
const text = (value: string): MarkdownInline => ({ type: 'text', value })
/**
 * Without arguments it stands for a lone blank line, which parses to a paragraph with no children.
 */
const paragraph = (...children: MarkdownInline[]) => ({ type: 'paragraph', children })
const br: MarkdownInline = { type: 'br' }
/**
 * A null language is also what the parser gives for a bare fence and for code on one line.
 */
const code = (value: string, lang: string | null = null) => ({ type: 'codeBlock', lang, value })

// In the case with the tail, `const a = 1` contains spaces and so cannot be a language; it becomes
// the first line of code. `b` before the closing fence becomes the last one, and the text after
// that fence opens a new paragraph with its leading spaces kept.
describe('blocks', () => {
  test.each([
    ['a blank line does not end a paragraph', 'a\n\nb', [paragraph(text('a'), br, br, text('b'))]],
    ['line ends of every kind are one', 'a\r\nb\rc', [paragraph(text('a'), br, text('b'), br, text('c'))]],
    [
      'a blank line between lists keeps them apart',
      '- a\n\n- b',
      [
        { type: 'list', ordered: false, start: 1, items: [[text('a')]] },
        paragraph(),
        { type: 'list', ordered: false, start: 1, items: [[text('b')]] },
      ],
    ],
    [
      'another kind of marker begins another list',
      '007. a\n2. b\n- c',
      [
        { type: 'list', ordered: true, start: 7, items: [[text('a')], [text('b')]] },
        { type: 'list', ordered: false, start: 1, items: [[text('c')]] },
      ],
    ],
    ['a heading may be empty', '#  ', [{ type: 'heading', level: 1, children: [] }]],
    ['a number sign before a word is no heading', '#word', [paragraph(text('#word'))]],
    ['an unclosed fence is text', '```js\ncode', [paragraph(text('```js'), br, text('code'))]],
    ['a fenced block keeps its language and its lines', '```TS \na\n\nb\n```', [code('a\n\nb', 'ts')]],
    [
      'code may begin and end on the lines of its fences',
      'x\n```const a = 1\nb```  tail',
      [paragraph(text('x')), code('const a = 1\nb'), paragraph(text('  tail'))],
    ],
    ['a fence on one line has no language', '```js let a```', [code('js let a')]],
    [
      'a quote inside a quote is dropped',
      '> a\n> > b\nc',
      [{ type: 'blockquote', children: [paragraph(text('a'))] }, paragraph(text('c'))],
    ],
    [
      'three marks quote everything that follows',
      '>>> a\n# b',
      [
        {
          type: 'blockquote',
          children: [paragraph(text('a')), { type: 'heading', level: 1, children: [text('b')] }],
        },
      ],
    ],
  ])('%s', (_, source, blocks) => {
    expect(parseMarkdown(source)).toEqual(blocks)
  })
})

// In `***a***` the first two asterisks open a strong span, whose closer is the first `**` from
// index 2 on, at index 4. That leaves `*a` inside and one asterisk behind it.
describe('inline text', () => {
  test.each<[string, string, MarkdownInline[]]>([
    ['three asterisks', '***a***', [{ type: 'strong', children: [text('*a')] }, text('*')]],
    ['asterisks work inside words', '1*2*3', [text('1'), { type: 'em', children: [text('2')] }, text('3')]],
    ['underscores do not', 'ali_veli_şen', [text('ali_veli_şen')]],
    ['escaped marks are text', '\\*a\\*', [text('*a*')]],
    ['marks inside code close nothing', '**a`**`', [text('**a'), { type: 'inlineCode', value: '**' }]],
    ['double backticks hold single ones', '`` a`b ``', [{ type: 'inlineCode', value: 'a`b' }]],
    [
      'the fifth level of formatting stays as written',
      '**__~~||*a*||~~__**',
      [
        {
          type: 'strong',
          children: [
            {
              type: 'underline',
              children: [{ type: 'strike', children: [{ type: 'spoiler', children: [text('*a*')] }] }],
            },
          ],
        },
      ],
    ],
    [
      'mentions of every kind',
      '<@1><@!2><@&3><#4><a:ok_1:5>',
      [
        { type: 'userMention', id: '1' },
        { type: 'userMention', id: '2' },
        { type: 'roleMention', id: '3' },
        { type: 'channelMention', id: '4' },
        { type: 'customEmoji', animated: true, name: 'ok_1', id: '5' },
      ],
    ],
    [
      'a timestamp has a style of the list or is text',
      '<t:-5><t:5:R><t:5:x>',
      [{ type: 'timestamp', unix: -5, style: 'f' }, { type: 'timestamp', unix: 5, style: 'R' }, text('<t:5:x>')],
    ],
    ['everyone inside a word is text', 'a@everyone @everyoneş', [text('a@everyone @everyoneş')]],
    ['everyone before a mark is a mention', '@here!', [{ type: 'here' }, text('!')]],
    [
      'a link with a label',
      '[a *b*](https://x.y/z)',
      [{ type: 'link', url: 'https://x.y/z', children: [text('a '), { type: 'em', children: [text('b')] }] }],
    ],
    ['a link to another scheme is text', '[a](javascript:alert(1))', [text('[a](javascript:alert(1))')]],
    ['angle brackets ask for no preview', '<http://a>', [{ type: 'autolink', url: 'http://a', suppressed: true }]],
    ['a scheme and one letter are no address', 'http://a', [text('http://a')]],
    [
      'an address loses the marks of its sentence',
      '(see https://x.y/a_(b)).',
      [text('(see '), { type: 'autolink', url: 'https://x.y/a_(b)' }, text(').')],
    ],
    [
      'a Turkish ending is no part of the host before it, whatever apostrophe the phone writes',
      "https://x.yz'de https://x.yz/a’da",
      [
        { type: 'autolink', url: 'https://x.yz' },
        text("'de "),
        { type: 'autolink', url: 'https://x.yz/a' },
        text('’da'),
      ],
    ],
  ])('%s', (_, source, nodes) => {
    // `toEqual` passes over properties that are undefined, but a missing or an additional node
    // still fails.
    expect(parseInline(source)).toEqual(nodes)
  })

  // A cost that grows with the square of the length takes minutes here.
  test.each([
    ['asterisks', '*'],
    ['underscores and bars', '_|'],
    ['opened spans', '**a _b '],
    ['opened brackets', '['],
    ['opened fences', '```\n'],
    ['quotes in quotes', '> '],
  ])('a long text of %s is parsed at once', (_, unit) => {
    // `repeat` cuts a fractional count down, so the unit of seven characters gives 28571
    // repetitions, just under 200,000 characters.
    const source = unit.repeat(200_000 / unit.length)
    // The measured time covers two parses. The second is an address followed by closing
    // parentheses alone, which all have to be taken off its end again.
    const start = performance.now()
    parseMarkdown(source)
    parseMarkdown(`https://x.y/${')'.repeat(200_000)}`)
    expect(performance.now() - start).toBeLessThan(5_000)
  })
})

test('mentions are collected once and in order, but not from code', () => {
  expect(
    extractMentions('**<@2>** <@1> <@2> `<@9>`\n> [<@&3>](http://x.y)\n- <#4> @here\n```\n@everyone\n```'),
  ).toEqual({
    users: ['2', '1'],
    roles: ['3'],
    channels: ['4'],
    everyone: false,
    here: true,
  })
})

// User 2 has no name and channel 3 no lookup, so both get a general word. The last timestamp lies
// beyond the range of a JavaScript `Date` when read as seconds, and its markup is expected back
// unchanged.
test('plain text shows names, keeps lines and hides spoilers', () => {
  const source = '**<@1>** <@2> <#3> ||secret||\n> q\n1. a\n2. <:ok:4>\n<t:0> <t:9999999999999:R>'
  const names = { user: (id: string) => (id === '1' ? 'Ayşe' : undefined) }
  expect(messagePlainText(source, names)).toBe(
    '@Ayşe @kullanıcı #kanal ▒▒▒\nq\n• a\n• :ok:\n1970-01-01T00:00:00.000Z <t:9999999999999:R>',
  )
})

// The rows with 27 and 28 emoji fix the default limit. The family counts as one emoji because its
// joined parts form a single grapheme. A flag is built from regional indicators, which are not
// pictographs, and a line break is a node that rules out large drawing.
test.each([
  ['😀', true],
  ['<:ok:1> 👨‍👩‍👧', true],
  [Array(27).fill('😀').join(' '), true],
  [Array(28).fill('😀').join(' '), false],
  ['😀 word', false],
  ['😀\n😀', false],
  ['🇹🇷', false],
  ['', false],
])('%j is drawn large: %s', (source, large) => {
  expect(isJumboEmoji(parseMarkdown(source))).toBe(large)
})
