import { expect, test } from 'vitest'
import { categoriesFromTags, isCommunityCategory } from './tables'

// `constructor` is a name that plain objects inherit, so a lookup by object key would find
// something; the `Map` gives undefined.
test('tags give their categories once, and unknown tags none', () => {
  expect(categoriesFromTags(['Oyun', 'Espor', 'Sanat', 'Tasarım', 'constructor'])).toEqual(['gaming', 'art'])
})

test.each([
  ['gaming', true],
  ['Gaming', false],
  ['', false],
  [undefined, false],
])('%j names a category: %s', (value, names) => {
  expect(isCommunityCategory(value)).toBe(names)
})
