/*
 * Checks both directions of the search line: taking it apart into filters and free text, and
 * writing it back in one standard form. Each table row gives a title, a line and only the fields
 * that line should fill, which are laid over an empty query before comparing. A filter that lands
 * in the wrong field therefore fails the row too.
 */
import { expect, test } from 'vitest'
import { formatSearchQuery, parseSearchQuery } from './searchQuery'

/**
 * The optional fields are left out because `toEqual` treats a missing key and an undefined one
 * alike.
 */
const empty = { text: '', from: [], in: [], has: [], mentions: [] }

test.each([
  ['Turkish and English keywords name the same author', 'kimden:@Ali from:ali', { from: ['ali'] }],
  ['a mention gives its id', 'from:<@!42> mentions:<@7>', { from: ['42'], mentions: ['7'] }],
  ['a capital I is a dotless one and no user name', 'from:ALI', { text: 'from:ALI' }],
  ['a keyword with a capital I is no keyword', 'IN:genel', { text: 'IN:genel' }],
  ['kinds are recognised in both languages', 'has:resim HAS:image içerir:anket', { has: ['image', 'poll'] }],
  ['a day that does not exist stays text', 'before:2025-02-29', { text: 'before:2025-02-29' }],
  ['the last date counts', 'önce:2024-02-29 before:2025-01-02', { before: '2025-01-02' }],
  ['pinned takes yes and no', 'pinned:evet sabit:hayır', { pinned: false }],
  [
    'unknown words stay text',
    'pinned:yes foo:bar from: constructor:x',
    { text: 'pinned:yes foo:bar from: constructor:x' },
  ],
  ['a quoted name may hold blanks', 'in:"#Sohbet Odası" kedi', { in: ['sohbet odası'], text: 'kedi' }],
  ['an empty quoted value stays text', 'in:""', { text: 'in:""' }],
  ['an unclosed phrase runs to the end', 'bir "iki üç', { text: 'bir "iki üç"' }],
  ['a phrase of blanks says nothing', 'bir "  "', { text: 'bir' }],
  ['nothing gives nothing', undefined, {}],
])('%s', (_, line, expected) => {
  expect(parseSearchQuery(line)).toEqual({ ...empty, ...expected })
})

test('a rewritten line means the same', () => {
  const line =
    'kimden:<@103395994397310995> kanal:"#Sohbet Odası" in:2024 has:resim sabit:evet sonra:2025-01-01 "iki kelime" son'
  const written = formatSearchQuery(parseSearchQuery(line))
  // Filters come out in the formatter's order, so `sonra:` moves ahead of `sabit:`. The 18-digit
  // value is written as a mention, while `2024` is too short for an id and becomes `#2024`.
  expect(written).toBe(
    'from:<@103395994397310995> in:"#sohbet odası" in:#2024 has:image after:2025-01-01 pinned:true "iki kelime" son',
  )
  expect(parseSearchQuery(written)).toEqual(parseSearchQuery(line))
})
