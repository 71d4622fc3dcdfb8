/** The names of the running processes, from the system's own tools. */
import { execFile } from 'node:child_process'
import { win32 } from 'node:path'
import { promisify } from 'node:util'

const TIMEOUT_MS = 10_000
const MAX_OUTPUT_BYTES = 16 * 1024 * 1024

/** By its full path: Windows would first look in the folder that the host was started from, which may be anybody's. */
const TASKLIST = win32.join(process.env.SystemRoot ?? 'C:\\Windows', 'System32', 'tasklist.exe')

const execute = promisify(execFile)

async function run(command: string, args: string[]): Promise<string> {
  const limits = { timeout: TIMEOUT_MS, maxBuffer: MAX_OUTPUT_BYTES, windowsHide: true }
  return (await execute(command, args, limits)).stdout
}

const lines = (text: string) => text.split('\n').map((line) => line.trim())

/** Each line begins with the program's name in quotes. */
export const parseTasklistCsv = (text: string): string[] =>
  lines(text).flatMap((line) => /^"([^"]*)"/.exec(line)?.[1] ?? [])

export const parsePsComm = (text: string): string[] =>
  lines(text)
    .filter(Boolean)
    .map((line) => line.slice(line.lastIndexOf('/') + 1))

export const listProcessNames = async (platform: NodeJS.Platform): Promise<string[]> =>
  platform === 'win32'
    ? parseTasklistCsv(await run(TASKLIST, ['/fo', 'csv', '/nh']))
    : parsePsComm(await run('ps', ['-A', '-o', 'comm=']))
