import { expect, test } from 'vitest'
import { overNewest } from './overNewest'

const base = { words: ['a', 'b'], limit: 1, message: { tr: 'eski', en: 'old' }, image: null as object | null }

test.each([
  ['single entries of a list', { words: ['a', 'b', 'x'] }, { words: ['a', 'c'] }, { words: ['a', 'x', 'c'] }, false],
  ['another field', { limit: 2 }, { words: [] }, { limit: 2, words: [] }, false],
  [
    'the other language',
    { message: { tr: 'benim', en: 'old' } },
    { message: { en: 'theirs', tr: 'eski' } },
    { message: { tr: 'benim', en: 'theirs' } },
    false,
  ],
  ['the same number', { limit: 2 }, { limit: 3 }, { limit: 2 }, true],
  ['the same idea', { limit: 2 }, { limit: 2 }, { limit: 2 }, false],
  ['what was empty before', { image: { id: '1' } }, {}, { image: { id: '1' } }, false],
])('two people change %s', (_, mine, theirs, saved, isContested) => {
  expect(overNewest({ ...base, ...mine }, base, { ...base, ...theirs })).toEqual({
    value: { ...base, ...theirs, ...saved },
    isContested,
  })
})
