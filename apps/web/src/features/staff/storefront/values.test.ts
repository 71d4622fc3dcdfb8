import { expect, test } from 'vitest'
import { isoToLocalInput, kurusToText, localInputToIso, textToKurus, typedPrice } from './values'

test.each([
  ['12,5', 1250],
  ['12.50', 1250],
  ['0,99', 99],
  ['1250', 125_000],
  // 1250 lira, not 1.25.
  ['1.250', 125_000],
  ['1.250,00', 125_000],
  ['1,250.00', 125_000],
  ['0.250', null],
  ['on', null],
  ['-5', null],
  ['', null],
])('the price "%s" is %s kuruş', (text, kurus) => {
  expect(typedPrice(text)).toBe(kurus)
})

test('prices and instants are unchanged after a conversion to text and back', () => {
  for (const kurus of [5, 150, 109_999]) expect(textToKurus(kurusToText(kurus))).toBe(kurus)
  expect(kurusToText(0)).toBe('')
  for (const instant of ['2026-01-15T09:30:00.000Z', '2026-07-15T21:05:00.000Z']) {
    expect(localInputToIso(isoToLocalInput(instant))).toBe(instant)
  }
  // The year while 2027 is being typed. In that year the local time was an odd number of minutes and seconds from UTC.
  expect(isoToLocalInput(localInputToIso('0202-01-05T10:00'))).toBe('0202-01-05T10:00')
  expect([isoToLocalInput(null), localInputToIso(''), localInputToIso('2026-13-40')]).toEqual(['', null, null])
})
