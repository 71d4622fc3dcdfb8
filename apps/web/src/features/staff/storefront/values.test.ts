import { expect, test } from 'vitest'
import { isoToLocalInput, kurusToText, localInputToIso, textToKurus, typedPrice } from './values'

test.each([
  ['12,5', 1250],
  ['12.50', 1250],
  ['0,99', 99],
  ['1250', 125_000],
  // One and a quarter thousand, and no price of 1.25 lira.
  ['1.250', 125_000],
  ['1.250,00', 125_000],
  ['1,250.00', 125_000],
  ['0.250', null],
  ['on', null],
  ['-5', null],
  ['', null],
])('a price typed as %s is %s kuruş', (text, kurus) => {
  expect(typedPrice(text)).toBe(kurus)
})

test('prices and instants come back from their fields as they were', () => {
  for (const kurus of [5, 150, 109_999]) expect(textToKurus(kurusToText(kurus))).toBe(kurus)
  expect(kurusToText(0)).toBe('')
  for (const instant of ['2026-01-15T09:30:00.000Z', '2026-07-15T21:05:00.000Z']) {
    expect(localInputToIso(isoToLocalInput(instant))).toBe(instant)
  }
  // The year 2027 on its way into the field, at a time when clocks went by the sun.
  expect(isoToLocalInput(localInputToIso('0202-01-05T10:00'))).toBe('0202-01-05T10:00')
  expect([isoToLocalInput(null), localInputToIso(''), localInputToIso('2026-13-40')]).toEqual(['', null, null])
})
