/*
 * Checks how command-line arguments decide whether the host starts hidden, and what a restart
 * keeps of them.
 */
import { expect, test } from 'vitest'
import { deepLinkFromArgv, relaunchArgs, startsHidden } from './startArgs'

test.each([
  [['kelva', '--hidden'], false, true],
  [['kelva', '--login-item'], false, false],
  [['kelva', '--login-item'], true, true],
  [['kelva'], true, false],
])('%j with "start minimised" %s: hidden %s', (args, startMinimized, hidden) => {
  expect(startsHidden(args, startMinimized)).toBe(hidden)
})

test('a restart is visible and opens no old link', () => {
  const args = ['apps/desktop', '--hidden', 'KELVA://c/1', '--login-item', '--lang=tr']
  // The link goes although its scheme is in capitals, since isDeepLink lowers the case before it
  // compares.
  expect(relaunchArgs(args)).toEqual(['apps/desktop', '--lang=tr'])
  expect(deepLinkFromArgv(args)).toBe('KELVA://c/1')
  expect(deepLinkFromArgv(['kelva.exe', 'https://kelva.example'])).toBeNull()
})
