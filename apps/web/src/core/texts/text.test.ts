/*
 * Checks the folding of Turkish and accented letters and the two searches built on it.
 * `findTermRanges` looks in the folded text but returns places in the original, so it depends on
 * `foldForMatch` keeping the length.
 */
import { foldForMatch, foldForSearch, isWordStart, toLowerTr } from '@kelva/shared/folding'
import { expect, test } from 'vitest'
import { findTermRanges, matchesPersonQuery } from './text'

test.each([
  ['İSTANBUL çiçeği', 'istanbul cicegi'],
  ['IŞIK', 'isik'],
  ['Café 👩‍💻 Âlî', 'cafe 👩‍💻 ali'],
])('%s folds to %s without moving a letter', (text, folded) => {
  expect(foldForMatch(text)).toBe(folded)
  // Plain `toLowerCase` would turn İ into two code units and shift every later place.
  expect(folded).toHaveLength(text.length)
})

test('small letters are the Turkish ones', () => {
  expect(toLowerTr('IŞIK İLE I\u0307N')).toBe('ışık ile in')
})

test('search forgets accents however they are written', () => {
  expect(foldForSearch('Çığ İŞ Cafe\u0301')).toBe('cig is cafe')
  expect([0, 1, 4].map((index) => isWordStart('abc-d', index))).toEqual([true, false, true])
})

test('terms are found as whole words, at their place in the text as written', () => {
  // "dun" only begins "dünya", so it is not found. The emoji takes two code units, which puts the
  // first match at 3 to 11.
  const text = '👋 Günaydın dünya, günaydın!'
  const found = findTermRanges(text, ['gunaydin', 'dun']).map(([start, end]) => text.slice(start, end))
  expect(found).toEqual(['Günaydın', 'günaydın'])
})

// A lone @ leaves an empty query, which matches everybody.
test.each([
  ['@Şe', true],
  [' @ ', true],
  ['INCI', true],
  ['kara', false],
])('the query %j finds Şeker İnci: %s', (query, found) => {
  expect(matchesPersonQuery({ displayName: 'Şeker İnci', username: 'sinci' }, query)).toBe(found)
})
