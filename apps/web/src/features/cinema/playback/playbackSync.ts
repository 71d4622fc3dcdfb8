import { CINEMA_LIMITS, expectedPositionMs, type Playback, projectPlaybackStatus } from '../../../core/domain/cinema'
import type { FilmPlayer } from '../players/filmPlayer'
import { decideDriftAction } from './drift'

const { driftCheckMs, driftOkMs, driftSeekMs, bufferReportMs } = CINEMA_LIMITS
/** After a seek the player needs time before its position says anything. */
const SETTLE_MS = 1200
/** While the film stands, a smaller distance is left alone. */
const STANDING_TOLERANCE_MS = 100
/** A film that moves less than this in `driftCheckMs` has stalled. */
const MIN_PROGRESS_MS = 100
/** What a seek costs a running film, until the first one has told. */
const FIRST_SEEK_COST_MS = 100
/** So long a player may load in peace; after that a seek may wake it. */
const PATIENCE_MS = 10_000

interface SyncDeps {
  /** The server's time in ms. */
  serverNow: () => number
  /** Runs a callback after a delay; returns its cancellation. */
  schedule: (callback: () => void, delayMs: number) => () => void
  onBuffering?: (buffering: boolean) => void
  now?: () => number
}

/** Keeps one player in step with the shared state of the film. */
export class PlaybackSync {
  /** Player less expected position; null while the film stands. */
  driftMs: number | null = null
  /** Whether a stall has been reported. */
  buffering = false

  private readonly now: () => number
  private state: Playback | null = null
  private durationMs: number | null = null
  private cancelStart: (() => void) | null = null
  private settleUntil = 0
  private rate = 1
  private seekCostMs = FIRST_SEEK_COST_MS
  private isLanding = false
  private stallSince: number | null = null
  private lastPos: { at: number; pos: number } | null = null

  constructor(
    private readonly player: FilmPlayer,
    private readonly deps: SyncDeps,
  ) {
    this.now = deps.now ?? Date.now
  }

  get seq(): number {
    return this.state?.seq ?? -1
  }

  setDuration(durationMs: number | null): void {
    this.durationMs = durationMs
  }

  /** Takes a newer state and follows it at once. */
  onState(state: Playback): boolean {
    if (state.seq <= this.seq) return false
    this.state = state
    this.follow()
    return true
  }

  /** Brings the player to where it should be without waiting for the next tick. */
  follow(): void {
    this.cancelScheduledStart()
    this.align(true)
  }

  tick(): void {
    // A film that has stopped moving is not to be sought on, which would only hide it.
    this.sampleStall()
    this.align(false)
  }

  expected(serverNow: number): number {
    return this.state ? expectedPositionMs(this.state, serverNow, this.endMs()) : 0
  }

  destroy(): void {
    this.cancelScheduledStart()
  }

  /** Where the film ends for this player, whose copy may be shorter than the others'. */
  private endMs(): number {
    return Math.min(this.durationMs ?? Number.POSITIVE_INFINITY, this.player.durationMs() ?? Number.POSITIVE_INFINITY)
  }

  private align(force: boolean): void {
    if (!this.state) return
    const serverNow = this.deps.serverNow()
    const status = projectPlaybackStatus(this.state, serverNow)
    if (status !== 'playing' && status !== 'countdown') this.stand(force)
    else if (serverNow < this.state.refServerTs) this.awaitStart()
    else this.run(serverNow, force)
  }

  private isSettled(): boolean {
    return this.now() >= this.settleUntil
  }

  private stand(force: boolean): void {
    this.driftMs = null
    this.setRate(1)
    this.holdAt(force || this.isSettled())
  }

  private awaitStart(): void {
    this.driftMs = null
    this.holdAt(true)
    this.cancelStart ??= this.scheduleStart()
  }

  private holdAt(maySeek: boolean): void {
    if (this.player.playing()) this.player.pause()
    const target = this.state?.positionMs ?? 0
    if (maySeek && Math.abs(this.player.positionMs() - target) > STANDING_TOLERANCE_MS) this.seek(target)
  }

  private scheduleStart(): () => void {
    const untilStart = (this.state?.refServerTs ?? 0) - this.deps.serverNow()
    return this.deps.schedule(() => {
      this.cancelStart = null
      this.settleUntil = 0
      this.lastPos = null
      this.player.play()
    }, untilStart)
  }

  private run(serverNow: number, force: boolean): void {
    const { player } = this
    const isSettled = force || this.isSettled()
    const expected = this.expected(serverNow)
    const drift = player.positionMs() - expected
    if (!player.playing()) {
      this.setRate(1)
      const hasEnded = expected >= this.endMs() && Math.abs(drift) < driftSeekMs
      if (hasEnded) return
      if (Math.abs(drift) > driftOkMs && isSettled) this.seekAhead(expected)
      player.play()
      return
    }
    if (!isSettled) return
    this.driftMs = Math.round(drift)
    // A seek would throw away what it has loaded by now.
    if (!force && this.stallSince !== null && this.now() - this.stallSince < PATIENCE_MS) return
    this.learnSeekCost(drift)
    const decision = decideDriftAction(drift, this.rate, player.canChangeRate)
    if (decision.action === 'seek') {
      // What the seek makes good is no difference any more.
      this.driftMs = 0
      this.setRate(1)
      this.seekAhead(expected)
    } else {
      this.setRate(decision.rate)
    }
  }

  /**
   * The film stands while the player seeks, so the seek is aimed ahead by what the last one cost. A player whose seeks cost
   * more than the drift that it may have would otherwise seek without end.
   */
  private seekAhead(expected: number): void {
    this.seek(Math.min(expected + this.seekCostMs, this.endMs()))
    this.isLanding = true
  }

  private learnSeekCost(drift: number): void {
    // So far behind it was no cost but a stall.
    if (this.isLanding && drift > -driftSeekMs) {
      this.seekCostMs = Math.min(driftSeekMs, Math.max(0, this.seekCostMs - drift))
    }
    this.isLanding = false
  }

  private seek(positionMs: number): void {
    this.player.seek(positionMs)
    this.lastPos = { at: this.now(), pos: positionMs }
    this.settleUntil = this.lastPos.at + SETTLE_MS
    this.stallSince = null
  }

  private setRate(rate: number): void {
    if (rate === this.rate) return
    this.rate = rate
    this.player.setRate(rate)
  }

  private cancelScheduledStart(): void {
    this.cancelStart?.()
    this.cancelStart = null
  }

  private sampleStall(): void {
    if (!this.state) return
    const serverNow = this.deps.serverNow()
    const isRunning = projectPlaybackStatus(this.state, serverNow) === 'playing' && serverNow >= this.state.refServerTs
    const isWaiting = this.player.stalled()
    if (!isRunning) {
      this.stallSince = null
      this.lastPos = null
      if (!isWaiting) this.reportBuffering(false)
      return
    }
    const now = this.now()
    const isStalled = isWaiting || this.standsStill(now)
    // Right after a seek nobody can tell.
    if (isStalled === null) return
    this.stallSince = isStalled ? (this.stallSince ?? now) : null
    if (this.stallSince === null) this.reportBuffering(false)
    else if (now - this.stallSince >= bufferReportMs) this.reportBuffering(true)
  }

  /** Whether the film hardly moves although it plays; null while that cannot be told. */
  private standsStill(now: number): boolean | null {
    if (!this.player.playing()) return false
    if (!this.isSettled()) return null
    const pos = this.player.positionMs()
    const last = this.lastPos
    const elapsed = last ? now - last.at : 0
    // Timers are not exact, so a sample that is too young waits for the next tick.
    if (last && elapsed < driftCheckMs) return null
    this.lastPos = { at: now, pos }
    return last && pos - last.pos < (MIN_PROGRESS_MS * elapsed) / driftCheckMs
  }

  private reportBuffering(buffering: boolean): void {
    if (buffering === this.buffering) return
    this.buffering = buffering
    this.deps.onBuffering?.(buffering)
  }
}
