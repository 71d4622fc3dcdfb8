/*
 * Checks the colouring of code on short samples. The table compares whole token lists in the
 * compact form of `marked`; the other tests cover the plain fallbacks and the promise that the
 * joined texts equal the input.
 */
import { expect, test } from 'vitest'
import { canHighlight, tokenize } from './codeHighlight'

/** Tokens as "kind:text", plain ones as the text alone. */
function marked(code: string, language: string): string[] {
  return tokenize(code, language).map(({ t, v }) => (t ? `${t}:${v}` : v))
}

test.each([
  ['a call and a keyword', 'JS', 'return sum(1)', ['k:return', ' ', 'f:sum', '(', 'n:1', ')']],
  ['$# is no comment', 'sh', 'echo $# # n', ['k:echo', ' $# ', 'c:# n']],
  ['an open string ends with its line', 'ts', '"ab\nc', ['s:"ab\n', 'c']],
  ['but not in Python', 'py', '"ab\nc', ['s:"ab\nc']],
  ['an escaped mark closes nothing', 'c', '"a\\"b"', ['s:"a\\"b"']],
  ['a hyphen parts words', 'js', 'a-b(', ['a-', 'f:b', '(']],
  ['except in style sheets', 'css', 'margin-top: 10px', ['margin-top: ', 'n:10px']],
  ['keywords of queries in any case', 'sql', 'SELECT x -- y', ['k:SELECT', ' x ', 'c:-- y']],
  ['data has no calls', 'json', 'a(true', ['a(', 'k:true']],
  ['numbers of every form', 'c', '0xFF_0 1_000 1.5e-3 a1', ['n:0xFF_0', ' ', 'n:1_000', ' ', 'n:1.5e-3', ' a1']],
  ['an open comment runs to the end', 'html', '<b>x<!-- y', ['k:<b', '>x', 'c:<!-- y']],
])('%s', (_, language, code, expected) => {
  expect(marked(code, language)).toEqual(expected)
})

test('unknown languages and very long code stay plain', () => {
  // A lookup in a plain object would find "constructor" on its prototype.
  expect(canHighlight('') || canHighlight('constructor')).toBe(false)
  expect(tokenize('if', 'klingon')).toEqual([{ t: null, v: 'if' }])
  // One character over the limit. If this were coloured, the digits beyond the first 64 would form
  // a second, plain token. The next line has exactly 20,000 characters and is still coloured.
  expect(tokenize('1'.repeat(20_001), 'js')).toHaveLength(1)
  expect(tokenize(`${' '.repeat(19_999)}1`, 'js')).toHaveLength(2)
})

test('no character is lost', () => {
  // Includes surrogate pairs, a hex prefix without digits and a backslash as the last character.
  const code = 'let é = "😀" + `a` /* … */ 🎉 0x // $\n@tag \\'
  for (const language of ['js', 'py', 'sh', 'sql', 'css', 'html', 'json', 'yaml', 'rb', 'lua']) {
    expect(
      tokenize(code, language)
        .map((token) => token.v)
        .join(''),
    ).toBe(code)
  }
})
