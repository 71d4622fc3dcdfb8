/** The host's log: one line an entry, in `main.log` and on the console. Never tokens, paths of links or messages. */
import { appendFileSync, existsSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { join } from 'node:path'

const MAX_BYTES = 1_048_576

type Level = 'info' | 'warn' | 'error'

/** Null until `initLog`, and for good if the folder cannot be used; then only the console has the log. */
let file: string | null = null

/** Begins a new file when the last one has grown too long; the one before it stays beside it. */
export function initLog(folder: string) {
  // The terminal that started the host may be closed by now. Without this, each line that cannot be written there would
  // be logged as an error, which cannot be written either, without end.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
  file = null
  try {
    mkdirSync(folder, { recursive: true })
    const path = join(folder, 'main.log')
    if (existsSync(path) && statSync(path).size > MAX_BYTES) renameSync(path, join(folder, 'main.old.log'))
    file = path
  } catch {}
}

function write(level: Level, message: string, error?: unknown) {
  const reason = error === undefined ? '' : ` — ${error instanceof Error ? error.message : String(error)}`
  const line = `${new Date().toISOString()} ${level.toUpperCase()} ${message}${reason}`
  console[level](line)
  if (!file) return
  try {
    appendFileSync(file, `${line}\n`)
  } catch {}
}

export const log = {
  info: (message: string) => write('info', message),
  warn: (message: string, error?: unknown) => write('warn', message, error),
  error: (message: string, error?: unknown) => write('error', message, error),
}
