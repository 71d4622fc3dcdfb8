/** The simulated computer that the host runs on: a folder, and what a test says about it. */
import { mkdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

export interface Computer {
  /** Holds the program's folders and the system's own: its key, its start-up entries. */
  folder: string
  /** The socket of the test that controls it. */
  socket?: string
  version?: string
  packaged?: boolean
  /** The system that the host gets from the runtime; the real one if absent. */
  platform?: NodeJS.Platform
  locale?: string
}

/** The environment variable that passes the computer's state to the next process. */
export const COMPUTER_VARIABLE = 'KELVA_STAND_IN'

const told = process.env[COMPUTER_VARIABLE]
export const computer: Computer = told ? JSON.parse(told) : { folder: join(tmpdir(), 'kelva-stand-in') }

/** Where the system stores what the host cannot read. */
export const systemFile = (name: string) => {
  const folder = join(computer.folder, 'system')
  mkdirSync(folder, { recursive: true })
  return join(folder, name)
}

/** The computer's present conditions. Tests change them at any moment. */
export const circumstances = {
  online: true,
  idleSeconds: 0,
  darkTheme: true,
  /** Whether the system can encrypt. */
  keyStore: true,
  /** Which button of the system's dialogs is pressed, by its place. */
  dialogButton: 1,
}
