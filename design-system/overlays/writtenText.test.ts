/*
 * Checks the count of new characters against pairs of an earlier and a later text, one test for
 * each row.
 */
import { expect, test } from 'vitest'
import { newLength } from './writtenText'

const ABOUT = 'Her cuma akşamı birlikte film izliyor, sonra da üstüne konuşuyoruz.'
const LINK = 'https://kelva.example/c/sinema-kulubu/duyurular'

// In the fourth row neither end matches, so whole words are compared: `her`, a space and
// `konuşuyoruz!` make 3 + 1 + 12 = 16.
test.each([
  ['all of a first text', '', 'Her cuma', 8],
  ['the words that were put in', ABOUT, ABOUT.replace('film', 'uzun bir film'), 8],
  ['the letter that was corrected', LINK, LINK.replace('kulubu', 'kulübü'), 3],
  ['the words that were corrected', ABOUT, ABOUT.replace('Her', 'her').replace('.', '!'), 16],
  ['nothing of what is left', ABOUT, 'akşamı film izliyor, üstüne', 0],
  ['all of another text', ABOUT, 'Pazar günleri yürüyüş yapıyoruz', 31],
])('new in a text is %s', (_, before, now, length) => {
  expect(newLength(before, now)).toBe(length)
})
