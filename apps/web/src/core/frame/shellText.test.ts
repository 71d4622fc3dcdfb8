/*
 * Checks the spoken form of a message with one sample that mixes mentions, emoji and formatting,
 * and the cut at 200 characters.
 */
import { expect, test } from 'vitest'
import { messagePreviewText } from './shellText'

test('a message is announced without its markup', () => {
  const names: Record<string, string> = { 1: 'Ada' }
  const text = '**Hi**  <@!1> <@2>\n<@&3> <#4> <a:party:5> ||secret||'
  // User 2 has no name, which leaves a bare `@`.
  expect(messagePreviewText(text, (id) => names[id])).toBe('Hi @Ada @ @rol #kanal :party: secret')
  expect(messagePreviewText('x'.repeat(500), () => '')).toHaveLength(200)
})
