/** Runs expressions that other people have written, with a time limit. */
import { createContext, Script } from 'node:vm'

/** For the expressions of one rule on one message. */
const EXPRESSION_LIMIT_MS = 100

// The only way to stop a running expression: a script's time limit also covers the functions that it calls.
const timed = createContext({ run: null as (() => unknown) | null })
const callRun = new Script('run()')

/** The result, or null when it took too long. */
export function withinLimit<T>(run: () => T): T | null {
  timed.run = run
  try {
    return callRun.runInContext(timed, { timeout: EXPRESSION_LIMIT_MS }) as T
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ERR_SCRIPT_EXECUTION_TIMEOUT') return null
    throw error
  } finally {
    timed.run = null
  }
}
