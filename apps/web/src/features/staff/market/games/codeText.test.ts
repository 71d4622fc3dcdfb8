// @vitest-environment node
import { expect, test } from 'vitest'
import { countLines, readCodes } from './codeText'

/**
 * Mixes CRLF, a lone CR and LF, with an empty line and one of spaces, so just three lines count.
 */
const CODES = 'AAA-1\r\n\r\nBBB-2\rCCC-3\n  \n'
/**
 * swap16 works in place, so the big-endian case below swaps a copy.
 */
const twoBytes = Buffer.from(`\uFEFF${CODES}`, 'utf16le')

test.each([
  ['an editor', Buffer.from(CODES)],
  ['an editor that marks its files', Buffer.from(`\uFEFF${CODES}`)],
  ['a spreadsheet', twoBytes],
  ['an old spreadsheet', Buffer.from(twoBytes).swap16()],
])('codes are read from %s', async (_, bytes) => {
  const text = await readCodes(new Blob([bytes]))
  expect(text).toBe('AAA-1\n\nBBB-2\nCCC-3\n  \n')
  expect(countLines(text)).toBe(3)
})
