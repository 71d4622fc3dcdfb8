/*
 * Checks which text before the caret asks for suggestions, and how a chosen one is written in its
 * place.
 */
import { expect, test } from 'vitest'
import { findAutocompleteTrigger, insertCompletion } from './autocompleteTrigger'

test.each([
  ['/ni|', '/ni'],
  ['|/ni', null],
  ['selam /ni|', null],
  ['selam @|', '@'],
  ['(@ali.v|eli', '@ali.v'],
  ['ali@ka|', null],
  ['**@ka|', null],
  ['#genel-so|', '#genel-so'],
  [':a|', null],
  [':at|', ':at'],
  ['saat 12:30|', null],
  ['@ali veli|', null],
  [`@${'a'.repeat(32)}|`, `@${'a'.repeat(32)}`],
  [`@${'a'.repeat(33)}|`, null],
])('%s asks for %s', (marked, found) => {
  // The bar marks the caret and is taken out before the search: 'selam @|' becomes 'selam @' with
  // the caret at 7.
  const caret = marked.indexOf('|')
  const trigger = findAutocompleteTrigger(marked.replace('|', ''), caret)
  expect(trigger && trigger.kind + trigger.query).toBe(found)
})

test('a suggestion replaces the typed text, with one space after it', () => {
  expect(insertCompletion('selam @al nasılsın', { start: 6, end: 9 }, '@Ali Veli')).toEqual({
    text: 'selam @Ali Veli nasılsın',
    caret: 16,
  })
  expect(insertCompletion('/ni', { start: 0, end: 3 }, '/nick')).toEqual({ text: '/nick ', caret: 6 })
})
