/*
 * Checks the helpers that turn flags and cosmetics into badges and class names.
 */
import type { TFunction } from 'i18next'
import { expect, test } from 'vitest'
import { cosmeticBadge, cosmeticClasses, profileBadgeIds, profileBadges } from './profileLook'

// 33 is 1 for staff plus 32 for verified. In the list of names, 'staff' is ignored because the
// flag is called 'STAFF', and the result follows the fixed badge order, not the input's.
test.each([
  [33, ['staff', 'verified']],
  [
    ['BOT', 'CREATOR', 'staff'],
    ['creator', 'bot'],
  ],
  [0, []],
])('the flags %j give the badges %j', (flags, badges) => {
  expect(profileBadgeIds(flags)).toEqual(badges)
})

test('the staff badge has its own text', () => {
  expect(profileBadges(17, 'KELVA ekibi')).toEqual([{ id: 'staff', icon: 'shield', label: 'KELVA ekibi' }, 'bot'])
})

// The frame has no 'gold' variant, so even its base class is left out.
test('only existing cosmetics change a profile', () => {
  expect(cosmeticClasses({ nameColor: { variant: 'violet' }, frame: { variant: 'gold' } })).toBe(
    'cos-name cos-name--violet',
  )
  expect(cosmeticClasses({})).toBeUndefined()
})

test('a badge without an English name keeps its Turkish one', () => {
  // This `t` returns just the inserted name, so the label reveals which language was chosen.
  const t = ((_: string, { name }: { name: string }) => name) as unknown as TFunction
  const badge = { sku: 'x', icon: 'star', name: { tr: 'Yıldız', en: '' } }
  expect(cosmeticBadge({ badge }, t, 'en')).toEqual([{ id: 'zel:x', icon: 'star', label: 'Yıldız' }])
})
