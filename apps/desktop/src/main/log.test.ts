/*
 * Runs the real logger in a child process and closes the reading ends of its output while it still
 * writes. The file must then hold all the lines and no error.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'

/**
 * Logs on the first 20 ticks and exits on the 21st. An unhandled write error would reach the log
 * as 'unexpected error'.
 */
const PROGRAM = `
  import { initLog, log } from ${JSON.stringify(pathToFileURL(join(import.meta.dirname, 'log.ts')))}
  initLog(process.env.FOLDER)
  process.on('uncaughtException', (error) => log.error('unexpected error', error))
  let lines = 0
  setInterval(() => ++lines > 20 ? process.exit() : log.warn('line'), 10)
`

test('the log continues without an error when nobody reads the console any more', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelva-log-'))
  const program = spawn(process.execPath, ['--import', 'tsx', '--input-type=module', '-e', PROGRAM], {
    env: { ...process.env, FOLDER: folder },
  })
  // Warnings go to stderr, so the first data shows that logging has begun.
  program.stderr.once('data', () => {
    program.stdout.destroy()
    program.stderr.destroy()
  })
  await once(program, 'exit')
  const lines = readFileSync(join(folder, 'main.log'), 'utf8').trim().split('\n')
  rmSync(folder, { recursive: true })
  // Comes before the count, so a failure prints the unexpected lines themselves.
  expect(lines.filter((line) => !line.endsWith('WARN line'))).toEqual([])
  expect(lines).toHaveLength(20)
})
