/** Which game runs, and whether anybody is at the computer. The page derives the person's presence from it. */
import type { DetectedGame } from '@kelva/shared/desktopBridge'
import { games } from '@kelva/shared/games.json'
import { powerMonitor } from 'electron'
import { IPC } from '../ipc'
import type { DesktopContext } from './context'
import { buildGameIndex, detectGame } from './games'
import { log } from './log'
import { listProcessNames } from './processes'

const POLL_MS = 15_000
const IDLE_AFTER_S = 600
/** After this many failures in a row, one line is logged. */
const NOTABLE_FAILURES = 3

export interface ActivityWatcher {
  current(): DetectedGame | null
  /** Looks again with the current preferences. */
  refresh(): void
  dispose(): void
}

export function startActivity(ctx: DesktopContext): ActivityWatcher {
  const gameWatcher = watchGames(ctx)
  const idleWatcher = watchIdle(ctx)
  return {
    current() {
      // Only a page that has just started asks for this, and until then it takes the person to be there.
      idleWatcher.remind()
      return ctx.game
    },
    refresh: gameWatcher.refresh,
    dispose() {
      gameWatcher.stop()
      idleWatcher.stop()
    },
  }
}

function watchGames(ctx: DesktopContext) {
  let index = buildGameIndex([], ctx.platform)
  let timer: NodeJS.Timeout | undefined
  let busy = false
  let failures = 0

  function setGame(game: DetectedGame | null) {
    if (game?.name === ctx.game?.name && game?.startedAt === ctx.game?.startedAt) return
    ctx.game = game
    ctx.events.emit('game', game)
    ctx.send(IPC.game, game)
  }

  async function poll() {
    if (busy) return
    busy = true
    try {
      const names = await listProcessNames(ctx.platform)
      failures = 0
      // Detection may have been switched off meanwhile.
      if (ctx.prefs.gameDetection) setGame(detectGame(names, index, ctx.game, Date.now()))
    } catch (error) {
      failures += 1
      if (failures === NOTABLE_FAILURES) log.warn('game detection keeps failing', error)
    } finally {
      busy = false
    }
  }

  const stop = () => clearInterval(timer)

  function refresh() {
    stop()
    if (!ctx.prefs.gameDetection) return setGame(null)
    index = buildGameIndex(games, ctx.platform, ctx.prefs.manualGames)
    timer = setInterval(poll, POLL_MS)
    poll()
  }

  refresh()
  return { refresh, stop }
}

function watchIdle(ctx: DesktopContext) {
  let idle = false
  let locked = false

  function check() {
    const now = locked || powerMonitor.getSystemIdleTime() >= IDLE_AFTER_S
    if (now === idle) return
    idle = now
    ctx.send(IPC.idle, idle)
  }
  const lock = (value: boolean) => () => {
    locked = value
    check()
  }

  powerMonitor.on('lock-screen', lock(true))
  powerMonitor.on('unlock-screen', lock(false))
  powerMonitor.on('resume', check)
  const timer = setInterval(check, POLL_MS)
  return {
    remind: () => idle && ctx.send(IPC.idle, idle),
    stop: () => clearInterval(timer),
  }
}
