import { expect, test } from 'vitest'
import { accusativeSuffix, clockTimeSuffix, genitiveSuffix, locativeSuffix, timeCaseSuffix } from './caseEndings'

test.each([
  ['Murat', 'ta', 'ı', 'ın'],
  ['Ece', 'de', 'yi', 'nin'],
  ['Songül ', 'de', 'ü', 'ün'],
  ['UMUT', 'ta', 'u', 'un'],
  ['ASLI', 'da', 'yı', 'nın'],
  ['İDİL', 'de', 'i', 'in'],
  ['Ali42', 'de', 'i', 'in'],
  ['', 'de', 'i', 'in'],
])('%s takes the endings that a reader would say', (name, locative, accusative, genitive) => {
  expect([locativeSuffix(name), accusativeSuffix(name), genitiveSuffix(name)]).toEqual([locative, accusative, genitive])
})

test.each([
  ['14:30', 'da', 'a', 'dan'],
  ['15:00', 'te', 'e', 'ten'],
  ['20:00', 'de', 'ye', 'den'],
  ['00:00', 'da', 'a', 'dan'],
  ['10:40', 'ta', 'a', 'tan'],
  ['12:06', 'da', 'ya', 'dan'],
])('%s takes its endings from the number read last', (clock, locative, dative, ablative) => {
  const [hours, minutes] = clock.split(':').map(Number)
  const ms = (hours! * 60 + minutes!) * 60_000
  expect(clockTimeSuffix(clock)).toBe(locative)
  expect([timeCaseSuffix(ms, 'dat'), timeCaseSuffix(ms, 'abl')]).toEqual([dative, ablative])
})
