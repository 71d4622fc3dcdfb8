/*
 * Checks how games are recognised, from the shared table through the index to the running
 * processes, and how the output of the system's tools is read. Apart from the test of the real
 * table, the cases use two invented rows, so that changes to the real one cannot disturb them.
 * `detectGame` is given the time as an argument, so small numbers serve as start times and no
 * clock has to be faked.
 */
import { games } from '@kelva/shared/games.json'
import { expect, test } from 'vitest'
import { buildGameIndex, detectGame, type GameEntry, normalizeProcess } from './games'
import { listProcessNames, parsePsComm, parseTasklistCsv } from './processes'

/**
 * The order matters: where both run and neither is current, the first row wins. The second has no
 * process for macOS.
 */
const TABLE: GameEntry[] = [
  { name: 'First', win: ['First-Win64.exe'], mac: ['first'] },
  { name: 'Second', win: ['second.exe'], mac: [] },
]

test('the table holds what it promises: every name belongs to one game', () => {
  const count = (names: string[][]) => names.flat().length
  expect(games).toHaveLength(279)
  expect(new Set(games.map(({ id }) => id)).size).toBe(279)
  expect(count(games.map(({ win }) => win))).toBe(308)
  expect(count(games.map(({ mac }) => mac))).toBe(60)
  expect(games.flatMap(({ win }) => win).filter((name) => !name.endsWith('.exe'))).toEqual([])
  // The set drops a name that one game has on both systems. A key that still occurs twice belongs
  // to two games, and the index would give it to the first of them only.
  const keys = games.flatMap(({ win, mac }) => [...new Set([...win, ...mac].map(normalizeProcess))])
  expect(keys.filter((key, place) => keys.indexOf(key) !== place)).toEqual([])
})

// The columns are the platform, the person's own entries, the running processes and the expected
// title. ' My Game.exe ' becomes the title 'My Game', and on Windows the keys 'my game', 'my
// game.exe', 'mygame' and 'mygame.exe'. '.exe' alone leaves an empty title, which adds no key.
test.each<[string, NodeJS.Platform, string[], string[], string | null]>([
  ['in capitals, with its folder', 'win32', [], ['C:\\Games\\FIRST-WIN64.EXE'], 'First'],
  ['two at once', 'win32', [], ['second.exe', 'first-win64.exe'], 'First'],
  ['a name of another system', 'win32', [], ['first'], null],
  ['any name on Linux', 'linux', [], ['first'], 'First'],
  ['one of the person', 'win32', [' My Game.exe '], ['mygame.exe'], 'My Game'],
  ['the same without its ending', 'linux', ['My Game.exe'], ['my game'], 'My Game'],
  ['on macOS no ending belongs to it', 'darwin', ['My Game.exe'], ['my game.exe'], null],
  ['a known one under another name', 'win32', ['second.exe'], ['second.exe'], 'Second'],
  ['a blank name', 'win32', ['  ', '.exe'], ['', '.exe'], null],
])('%s', (_, platform, manual, running, name) => {
  const game = detectGame(running, buildGameIndex(TABLE, platform, manual), null, 7)
  expect(game?.name ?? null).toBe(name)
})

test('a game stays the current one while it runs, whatever else has started', () => {
  const index = buildGameIndex(TABLE, 'win32')
  const second = detectGame(['second.exe'], index, null, 1)
  // The very same object comes back, so the start time stays 1 although the other game stands
  // earlier in the index.
  expect(detectGame(['first-win64.exe', 'second.exe'], index, second, 2)).toBe(second)
  expect(detectGame(['first-win64.exe'], index, second, 3)).toMatchObject({ name: 'First', startedAt: 3 })
  // Its entry was removed from the person's list.
  expect(detectGame(['second.exe'], buildGameIndex([], 'win32'), second, 4)).toBeNull()
})

test('the system tools name the processes', () => {
  expect(parseTasklistCsv('"cs2.exe","4312","Console","1","1.024 K"\r\n\r\nINFO: none\r\n')).toEqual(['cs2.exe'])
  expect(parsePsComm('/usr/bin/zsh\n  hades \n\n/Applications/My Game.app/Contents/MacOS/My Game\n')).toEqual([
    'zsh',
    'hades',
    'My Game',
  ])
})

test.skipIf(process.platform === 'win32')(
  'no program of the same name is run in place of the system tool',
  async () => {
    // The tool is called by its full Windows path, which does not exist on other systems. A call
    // by bare name would fail with another message, or run whatever the search path offers.
    await expect(listProcessNames('win32')).rejects.toThrow(/[A-Z]:.*\\System32\\tasklist\.exe/)
  },
)
