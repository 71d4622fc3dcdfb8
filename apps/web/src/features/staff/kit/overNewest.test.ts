import { expect, test } from 'vitest'
import { fieldsOverNewest } from './overNewest'

const list = (text: string) => text.split('')

test.each([
  ['what a colleague has added stays', 'abx', 'ab', 'abc', 'abcx'],
  ['what a colleague has taken out stays out', 'abcx', 'abc', 'ac', 'acx'],
  ['what was taken out goes, though others came', 'a', 'ab', 'abc', 'ac'],
  ['both had the same idea', 'abx', 'ab', 'abx', 'abx'],
  ['without news a new order holds', 'ba', 'ab', 'ab', 'ba'],
])('%s', (_, changed, base, newest, saved) => {
  const over = fieldsOverNewest(
    { words: list(changed), limit: 2 },
    { words: list(base), limit: 1 },
    { words: list(newest), limit: 3 },
  )
  expect(over).toEqual({ words: list(saved), limit: 2 })
})

test('of a text in two languages only the one that was written changes', () => {
  const base = { message: { tr: 'eski', en: 'old' } }
  const newest = { message: { en: 'theirs', tr: 'eski' } }
  expect(fieldsOverNewest({ message: { tr: 'benim', en: 'old' } }, base, newest)).toEqual({
    message: { tr: 'benim', en: 'theirs' },
  })
})
