/** Time and players for tests of playback, all driven by one clock that the test moves. */
import type { FilmPlayer } from '../players/filmPlayer'

export class SimulatedTime {
  private ms = 0
  private waiting: { at: number; run: () => void }[] = []

  readonly now = () => this.ms

  readonly schedule = (run: () => void, delayMs: number) => {
    const entry = { at: this.ms + Math.max(0, delayMs), run }
    this.waiting.push(entry)
    return () => {
      this.waiting = this.waiting.filter((other) => other !== entry)
    }
  }

  every(ms: number, run: () => void): void {
    this.schedule(() => {
      this.every(ms, run)
      run()
    }, ms)
  }

  advance(ms: number): void {
    const end = this.ms + ms
    for (;;) {
      const [next] = this.waiting.toSorted((a, b) => a.at - b.at)
      if (!next || next.at > end) break
      this.waiting = this.waiting.filter((other) => other !== next)
      this.ms = Math.max(this.ms, next.at)
      next.run()
    }
    this.ms = end
  }
}

interface PlayerTraits {
  canChangeRate?: boolean
  /** Film time divided by clock time. */
  speed?: number
  startMs?: number
  seekMs?: () => number
  durationMs?: number
  /** Reports that it loads, and only then obeys a pause, like the video site's player. */
  loadsFirst?: boolean
}

/** A player that behaves like real ones: it has its own speed, and needs time to start and to seek. */
export function simulatedPlayer(time: SimulatedTime, traits: PlayerTraits = {}) {
  const { canChangeRate = true, speed = 1, startMs = 0, seekMs = () => 0, durationMs = 6_000_000, loadsFirst } = traits
  let position = 0
  let movedAt = time.now()
  let rate = 1
  let state: 'standing' | 'buffering' | 'playing' = 'standing'
  let stopWaiting = () => {}

  const fold = () => {
    position = player.positionMs()
    movedAt = time.now()
  }
  const enter = (next: typeof state) => {
    stopWaiting()
    fold()
    state = next
  }
  let hasDataAt = 0
  let owesPause = false
  const buffer = (ms: number) => {
    enter('buffering')
    stopWaiting = time.schedule(() => enter(owesPause ? 'standing' : 'playing'), Math.max(ms, hasDataAt - time.now()))
  }

  const player = {
    canChangeRate,
    hasControls: false,
    seeks: [] as number[],
    rate: () => rate,
    stall: (ms: number) => {
      hasDataAt = time.now() + ms
      if (state === 'playing') buffer(ms)
    },
    mount: () => {},
    destroy: () => {},
    positionMs: () =>
      Math.min(durationMs, position + (state === 'playing' ? (time.now() - movedAt) * speed * rate : 0)),
    playing: () => state !== 'standing' && !owesPause,
    stalled: () => loadsFirst === true && state === 'buffering',
    play: () => {
      owesPause = false
      if (state === 'standing') buffer(startMs)
    },
    pause: () => {
      owesPause = loadsFirst === true && state === 'buffering'
      if (!owesPause) enter('standing')
    },
    seek: (to: number) => {
      player.seeks.push(to)
      if (state !== 'standing') buffer(seekMs())
      position = to
    },
    setRate: (next: number) => {
      fold()
      rate = next
    },
    setVolume: () => {},
    durationMs: () => durationMs,
  } satisfies FilmPlayer & Record<string, unknown>
  return player
}
