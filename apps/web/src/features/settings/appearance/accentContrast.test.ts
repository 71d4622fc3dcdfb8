import { expect, test } from 'vitest'
import { accentContrastWarning } from './accentContrast'
import { THEME_CHOICES } from './ThemePicker'

test.each([
  ['#2FB5A0', ['light', 'system']],
  ['#E07A3F', ['light', 'system']],
  ['#000000', ['midnight', 'dusk', 'system']],
  ['2FB5A0', []],
])('%s is too faint on %j', (accent, expected) => {
  expect(THEME_CHOICES.filter((theme) => accentContrastWarning(accent, theme))).toEqual(expected)
})
