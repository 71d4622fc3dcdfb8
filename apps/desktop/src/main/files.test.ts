// @vitest-environment node
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { debouncedWriter, readJson } from './files'
import { initLog, log } from './log'
import { localeFromSystem } from './strings'

/**
 * Each test gets a folder of its own, so no file of one can be read by another.
 */
let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelva-'))
})
afterEach(() => {
  // Done here and not in the test, so that fake timers are also put back when an expectation
  // fails.
  vi.useRealTimers()
  rmSync(folder, { recursive: true })
})

test('of many quick moves the last one is saved, and none is lost when the window closes', () => {
  vi.useFakeTimers()
  const file = join(folder, 'new/state.json')
  const writer = debouncedWriter<number>(file)
  for (const value of [1, 2, 3]) {
    writer.write(value)
    vi.advanceTimersByTime(100)
  }
  // The writes come at 0, 100 and 200 ms, and the loop ends at 300. Each write restarts the pause
  // of 400 ms, so the file is due at 600: it is still absent at 599 and there one millisecond
  // later.
  vi.advanceTimersByTime(299)
  expect(existsSync(file)).toBe(false)
  vi.advanceTimersByTime(1)
  expect(readJson(file)).toBe(3)

  writer.write(4)
  writer.flush()
  expect(readJson(file)).toBe(4)
  // With the file gone, a second write of the same value would show. The empty folder proves that
  // neither the flush nor a leftover timer wrote again, and that no temporary file remained.
  rmSync(file)
  writer.flush()
  vi.runAllTimers()
  expect(readdirSync(join(folder, 'new'))).toEqual([])
})

test('a broken file counts as absent, but only it stands in the log', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  writeFileSync(join(folder, 'state.json'), '{"x": 1')
  for (const name of ['state.json', 'missing.json']) expect(readJson(join(folder, name))).toBeNull()
  expect(warn.mock.calls.flat()).toEqual([expect.stringContaining('state.json cannot be read')])
})

test('a new log begins when the old one has grown past its limit, and a failure is logged with its reason', () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  const file = join(folder, 'main.log')
  // Exactly at the limit the file is still kept. The line logged next takes it over, so the second
  // `initLog` moves it aside.
  writeFileSync(file, 'x'.repeat(1_048_576))
  initLog(folder)
  expect(existsSync(join(folder, 'main.old.log'))).toBe(false)
  log.info('one')
  initLog(folder)
  log.warn('two', new Error('broken'))
  log.error('three', 'text')
  expect(existsSync(join(folder, 'main.old.log'))).toBe(true)
  expect(readFileSync(file, 'utf8')).toMatch(/^\S+Z WARN two — broken\n\S+Z ERROR three — text\n$/)
})

test.each([
  ['en', 'en'],
  ['EN-gb', 'en'],
  ['en_US.UTF-8', 'tr'],
  ['english', 'tr'],
  ['de-DE', 'tr'],
  [undefined, 'tr'],
])('if the system’s language is %s, the host speaks %s', (tag, locale) => expect(localeFromSystem(tag)).toBe(locale))
