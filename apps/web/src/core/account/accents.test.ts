import { expect, test } from 'vitest'
import { lowContrastThemes, normalizeHexColor } from './accents'

test.each([
  [' #abc ', '#AABBCC'],
  ['a1b2c3', '#A1B2C3'],
  ['##abc', null],
  ['#abcd', null],
])('"%s" is the colour %s', (typed, color) => {
  expect(normalizeHexColor(typed)).toBe(color)
})

test.each([
  ['#2FB5A0', ['light']],
  ['#000000', ['midnight', 'dusk']],
  ['#7C5CFF', []],
  ['000000', []],
])('%s is hard to see in %j', (color, themes) => {
  expect(lowContrastThemes(color)).toEqual(themes)
})
