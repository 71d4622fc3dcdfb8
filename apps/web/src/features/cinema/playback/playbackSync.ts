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
    this.align(false)
    this.sampleStall()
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
    const isSettled = force || this.now() >= this.settleUntil
    if (status !== 'playing' && status !== 'countdown') this.stand(isSettled)
    else if (serverNow < this.state.refServerTs) this.awaitStart()
    else this.run(serverNow, isSettled)
  }

  private stand(maySeek: boolean): void {
    this.driftMs = null
    this.setRate(1)
    this.holdAt(maySeek)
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

  private run(serverNow: number, isSettled: boolean): void {
    const { player } = this
    const expected = this.expected(serverNow)
    const drift = player.positionMs() - expected
    if (!player.playing()) {
      this.setRate(1)
      const hasEnded = expected >= this.endMs() && Math.abs(drift) < driftSeekMs
      if (hasEnded) return
      if (Math.abs(drift) > driftOkMs && isSettled) this.seek(expected)
      player.play()
      return
    }
    if (!isSettled) return
    this.driftMs = Math.round(drift)
    const decision = decideDriftAction(drift, this.rate, player.canChangeRate)
    if (decision.action === 'seek') {
      this.setRate(1)
      this.seek(expected)
    } else {
      this.setRate(decision.rate)
    }
  }

  private seek(positionMs: number): void {
    this.player.seek(positionMs)
    this.settleUntil = this.now() + SETTLE_MS
    this.lastPos = null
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
    const now = this.now()
    const serverNow = this.deps.serverNow()
    const isRunning = projectPlaybackStatus(this.state, serverNow) === 'playing' && serverNow >= this.state.refServerTs
    const isStalled = this.player.stalled() || (isRunning && this.standsStill(now))
    if (isRunning && isStalled) {
      this.stallSince ??= now
      if (now - this.stallSince >= bufferReportMs) this.reportBuffering(true)
      return
    }
    this.stallSince = null
    if (!isStalled) this.reportBuffering(false)
  }

  private standsStill(now: number): boolean {
    const pos = this.player.positionMs()
    const last = this.lastPos
    this.lastPos = { at: now, pos }
    if (!last || !this.player.playing() || now < this.settleUntil) return false
    return now - last.at >= driftCheckMs && pos - last.pos < (MIN_PROGRESS_MS * (now - last.at)) / driftCheckMs
  }

  private reportBuffering(buffering: boolean): void {
    if (buffering === this.buffering) return
    this.buffering = buffering
    this.deps.onBuffering?.(buffering)
  }
}
