/*
 * Checks the text edits behind the search line: finding the filter at the caret, inserting a
 * value, adding or dropping bare filters, and removing a chip. A "|" in a sample stands for the
 * caret and is taken out before the call.
 */
import { describe, expect, test } from 'vitest'
import {
  appendFilterKey,
  findFilterAtCaret,
  insertFilterValue,
  removeSearchChip,
  type SearchChip,
  searchChips,
  stripBareFilterKeys,
} from './searchFilters'

describe('the filter at the caret', () => {
  // The range covers the whole filter, while the partial value ends at the caret: in "dün
  // in:#ge|nel film" the token runs from 4 to 13, but the partial value is "ge".
  test.each([
    ['a Turkish word', 'kimden:@al|', { key: 'from', partial: 'al', start: 0, end: 10 }],
    ['in the middle of a line', 'dün in:#ge|nel film', { key: 'in', partial: 'ge', start: 4, end: 13 }],
    ['with Turkish capitals', 'İÇERİR:|', { key: 'has', partial: '', start: 0, end: 7 }],
    ['a value that was quoted', 'in:"#Sohbet |', null],
    ['an unknown word', 'constructor:x|', null],
    ['part of a longer word', 'x-from:a|', null],
    ['beyond the filter', 'from:@al |', null],
  ])('%s', (_, marked, expected) => {
    expect(findFilterAtCaret(marked.replace('|', ''), marked.indexOf('|'))).toEqual(expected)
  })
})

test.each([
  ['a Turkish filter word becomes the English one', 'kimden:@al| turnuva', 'ali.veli', 'from:@ali.veli |turnuva'],
  ['a channel with a blank is quoted', 'in:soh|', 'Sohbet Odası', 'in:"#Sohbet Odası" |'],
  ['a channel with quotes goes by its identifier', 'in:a|', '<#12>', 'in:<#12> |'],
  ['a date', 'plan before:2026|', '2026-04-12', 'plan before:2026-04-12 |'],
])('picking a value: %s', (_, marked, value, expected) => {
  const text = marked.replace('|', '')
  // The assertion holds because each sample has its caret inside an unfinished filter.
  const edited = insertFilterValue(text, findFilterAtCaret(text, marked.indexOf('|'))!, value)
  expect(`${edited.text.slice(0, edited.caret)}|${edited.text.slice(edited.caret)}`).toBe(expected)
})

test('a filter word without a value searches for nothing and makes no chip', () => {
  expect(appendFilterKey('turnuva  ', 'has')).toEqual({ text: 'turnuva has:', caret: 12 })
  expect(stripBareFilterKeys('from:  kanal:# from:@ ')).toBe('')
  // "foo:" stays, since it is no known filter word.
  expect(stripBareFilterKeys('foo: turnuva has: in:#genel')).toBe('foo: turnuva in:#genel')
  expect(searchChips('from: from:@').chips).toEqual([])
})

test.each<[string, string, SearchChip, string]>([
  ['one value of several', 'içerir:görsel has:poll turnuva', { key: 'has', value: 'image' }, 'has:poll turnuva'],
  [
    'beside a channel with a blank',
    'in:"#Sohbet Odası" sabit:evet',
    { key: 'pinned', value: 'true' },
    'in:"#sohbet odası"',
  ],
])('removing a chip keeps the rest: %s', (_, line, chip, expected) => {
  const rest = removeSearchChip(line, chip)
  expect(rest).toBe(expected)
  // Compares by value alone, which suffices because no two chips in a sample share one.
  expect(searchChips(rest).chips).toEqual(searchChips(line).chips.filter(({ value }) => value !== chip.value))
})
