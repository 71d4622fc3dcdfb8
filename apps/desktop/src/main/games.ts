/** Recognises games by the names of their running processes. */
import type { DetectedGame } from '@kelva/shared/desktopBridge'

/** A row of the table of known games. */
export interface GameEntry {
  name: string
  /** Executables, as the system's task list names them. */
  win: string[]
  /** Processes, as the process list names them. */
  mac: string[]
}

/** From a process name to the game's title. Where several games run, the first entry counts. */
export type GameIndex = ReadonlyMap<string, string>

export const normalizeProcess = (name: string): string =>
  name
    .slice(Math.max(name.lastIndexOf('/'), name.lastIndexOf('\\')) + 1)
    .trim()
    .toLowerCase()

const namesFor = ({ win, mac }: GameEntry, platform: NodeJS.Platform) =>
  platform === 'darwin' ? mac : platform === 'win32' ? win : [...win, ...mac]

/** `manual` holds the games that the person has added by name. They never rename one of the table. */
export function buildGameIndex(
  games: readonly GameEntry[],
  platform: NodeJS.Platform,
  manual: readonly string[] = [],
): GameIndex {
  const index = new Map<string, string>()
  const add = (process: string, title: string) => {
    const key = normalizeProcess(process)
    if (key && !index.has(key)) index.set(key, title)
  }
  for (const game of games) for (const process of namesFor(game, platform)) add(process, game.name)
  for (const game of manual) {
    const title = game.trim().replace(/\.exe$/i, '')
    for (const name of new Set([title, title.replace(/\s+/g, '')])) {
      add(name, title)
      if (name && platform !== 'darwin') add(`${name}.exe`, title)
    }
  }
  return index
}

/** A game that still runs stays the current one, however many others have started since. */
export function detectGame(
  processNames: readonly string[],
  index: GameIndex,
  current: DetectedGame | null,
  now: number,
): DetectedGame | null {
  const running = new Set(processNames.map(normalizeProcess))
  if (current && running.has(current.process) && index.get(current.process) === current.name) return current
  for (const [process, name] of index) if (running.has(process)) return { name, process, startedAt: now }
  return null
}
