/*
 * Checks that WrittenText swaps mention markers for known names and keeps everything else exactly
 * as typed.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { WrittenText } from './WrittenText'

test('a text stays as it was written, only with names instead of known identifiers', () => {
  const names = { 1: 'ada', 2: 'Kaptanlar', 3: 'genel' }
  // No name is given for 9, and the last marker lacks its closing bracket, so both must come out
  // as raw text.
  const content = '<@!1><@&2> ||[bak](https://kotu.example)|| <#3>\n<@9> <@1'
  const { container } = render(<WrittenText content={content} names={names} />)
  expect(container.textContent).toBe('@ada@Kaptanlar ||[bak](https://kotu.example)|| #genel\n<@9> <@1')
  expect(container.querySelectorAll('.qv-mention')).toHaveLength(3)
})
