/*
 * Runs tables of typed texts through the two functions and compares the results, with cases that
 * each break one rule of the format or checksum.
 */
import { expect, test } from 'vitest'
import { isValidIdentityNumber, normalizeMobileNumber } from './identity'

test.each([
  ['0(532) 123-45.67', '+905321234567'],
  ['+90 532 123 45 67', '+905321234567'],
  ['905321234567', '+905321234567'],
  ['5321234567', '+905321234567'],
  ['0212 123 45 67', null],
  ['+90 0532 123 45 67', null],
  ['4321234567', null],
  ['532123456', null],
])('%s is the mobile number %s', (typed, number) => {
  expect(normalizeMobileNumber(typed)).toBe(number)
})

// In 10000000146 the odd places add up to 2 and the even ones to 0, so the tenth digit is 14 % 10
// = 4; the first ten add up to 6, the last digit.
test.each([
  ['10000000146', true],
  // The odd digits are so small here that the difference in the checksum is negative.
  ['19090909018', true],
  ['10000000156', false],
  ['10000000147', false],
  ['00000000000', false],
  ['1000000014', false],
])('%s as an identity number: %s', (typed, valid) => {
  expect(isValidIdentityNumber(typed)).toBe(valid)
})
