/** The host's small JSON files. What cannot be read counts as absent; what cannot be written leaves the old file whole. */
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { basename, dirname } from 'node:path'
import { log } from './log'

const PAUSE_MS = 400

export function readJson(path: string): unknown {
  try {
    return JSON.parse(readFileSync(path, 'utf8'))
  } catch (error) {
    if (existsSync(path)) log.warn(`${basename(path)} cannot be read`, error)
    return null
  }
}

/** Replaces the file in one step, so that a crash leaves either the old content or the new. */
export function replaceFile(path: string, content: string | Uint8Array) {
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(`${path}.tmp`, content)
  renameSync(`${path}.tmp`, path)
}

export function writeJson(path: string, value: unknown) {
  try {
    replaceFile(path, JSON.stringify(value, null, 2))
  } catch {}
}

export interface DebouncedWriter<Value> {
  write(value: Value): void
  /** Writes at once what still waits. Its owner calls it when it closes. */
  flush(): void
}

/** Of several values in quick succession only the last is written. */
export function debouncedWriter<Value>(path: string, pauseMs = PAUSE_MS): DebouncedWriter<Value> {
  let pending: { value: Value } | null = null
  let timer: NodeJS.Timeout | undefined
  const flush = () => {
    clearTimeout(timer)
    if (pending) writeJson(path, pending.value)
    pending = null
  }
  return {
    write(value) {
      pending = { value }
      clearTimeout(timer)
      timer = setTimeout(flush, pauseMs)
    },
    flush,
  }
}
