/*
 * Checks how the cinema's numbers are written in Turkish and English, with and without a value.
 */
import { expect, test } from 'vitest'
import { formatMeasure, formatShare, perSalonType } from './figures'

test('shares and measures have the form of the language, and are empty where nothing was measured', () => {
  // At most one decimal stays, so 0.1234 gives 12,3. Zero is a real measurement and not a missing
  // one.
  expect([0.1234, 1, 0].map((share) => formatShare(share, 'tr'))).toEqual(['%12,3', '%100', '%0'])
  expect(formatShare(0.1234, 'en')).toBe('12.3%')
  expect([formatMeasure(1250.5, 'ms', 'tr'), formatMeasure(0, 'ms', 'en')]).toEqual(['1.250,5 ms', '0 ms'])
  expect([formatShare(null, 'tr'), formatMeasure(null, 'ms', 'tr')]).toEqual(['—', '—'])
  const minutes = (value: number | null | undefined) => formatMeasure(value, 'dk', 'tr')
  // The order comes from SALON_TYPES, not from the object, so duo precedes friends.
  expect(perSalonType({ friends: 90, duo: 60 }, (type) => type, minutes)).toBe(
    'duo 60 dk · friends 90 dk · community —',
  )
})
