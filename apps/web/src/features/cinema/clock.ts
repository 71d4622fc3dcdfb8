/** The server's clock, as this page estimates it. Films follow it, since the clocks of devices differ. */
import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import { GatewayOp } from '@kelva/contract/protocol'
import { gateway } from '../../core/gateway/gateway'

const { clockSamples, clockRefreshMs, clockResyncRttMs } = CINEMA_LIMITS
/** In a burst, an answer that takes longer counts as lost. */
const LOST_PONG_MS = 1000
const NONCES = 1000
/** If the device's clock moves by more against the steady one, somebody has set it. */
const CLOCK_SET_MS = 100

export interface ClockSample {
  sentAt: number
  serverTs: number
  receivedAt: number
}

export interface ClockEstimate {
  /** The server's time minus this device's. */
  offsetMs: number
  rttMs: number
}

/** Uses the fastest answer: with it, the two ways can differ least. */
export function estimateClockOffset(samples: readonly ClockSample[]): ClockEstimate | null {
  let best: ClockEstimate | null = null
  for (const { sentAt, serverTs, receivedAt } of samples) {
    const rttMs = Math.max(0, receivedAt - sentAt)
    if (!best || rttMs < best.rttMs) best = { offsetMs: serverTs + rttMs / 2 - receivedAt, rttMs }
  }
  return best
}

interface ClockOptions {
  /** Sends a ping; its answer arrives through `onPong`. */
  send: (nonce: number, sentAt: number) => void
  now?: () => number
  /** Runs evenly, also when the device's clock is changed. */
  steadyNow?: () => number
  /** Distinguishes this page's pings from those of other tabs, whose answers arrive here too. */
  nonceBase?: number
}

/** Measures in bursts of pings, each sent after the answer to the last one; then one a minute keeps it up to date. */
export class ClockSync {
  private readonly send: ClockOptions['send']
  private readonly now: () => number
  private readonly steadyNow: () => number
  private readonly nonceBase: number
  private readonly pending = new Map<number, number>()
  private samples: ClockSample[] = []
  private nonce = 0
  private burstLeft = 0
  private lastPingAt = Number.NEGATIVE_INFINITY
  private offsetMs = 0
  private rttMs: number | null = null
  /** The device's clock minus the steady one, at the last measurement. */
  private clockSetting = 0

  constructor({
    send,
    now = () => Date.now(),
    steadyNow = () => performance.now(),
    nonceBase = Math.floor(Math.random() * 1_000_000) * NONCES,
  }: ClockOptions) {
    this.send = send
    this.now = now
    this.steadyNow = steadyNow
    this.nonceBase = nonceBase
  }

  get synced(): boolean {
    return this.rttMs !== null
  }

  serverNow(): number {
    return this.now() + this.offsetMs
  }

  /** A first estimate of the server's time, until a ping has been answered. */
  seed(serverNow: number, receivedAt: number): void {
    if (!this.synced) this.offsetMs = serverNow - receivedAt
  }

  /** Starts a burst. The last estimate holds until its first answer. */
  syncNow(): void {
    this.samples = []
    // Answers to pings from before the clock was changed would falsify the new measurement.
    this.pending.clear()
    this.clockSetting = this.now() - this.steadyNow()
    this.burstLeft = clockSamples
    this.ping()
  }

  ping(): void {
    this.nonce = (this.nonce + 1) % NONCES
    const nonce = this.nonceBase + this.nonce
    const sentAt = this.now()
    this.pending.set(nonce, sentAt)
    this.lastPingAt = sentAt
    this.send(nonce, sentAt)
  }

  /** Call it about once a second. */
  tick(): void {
    const wasSet = Math.abs(this.now() - this.steadyNow() - this.clockSetting) > CLOCK_SET_MS
    const sincePing = this.now() - this.lastPingAt
    // With the old measurement, the film would be minutes away from where it should be.
    if (wasSet) this.syncNow()
    else if (this.burstLeft > 0 ? sincePing > LOST_PONG_MS : sincePing >= clockRefreshMs) this.ping()
  }

  /** Takes an answer, and returns whether it belongs to a ping of this page. */
  onPong(nonce: number, sentAt: number, serverTs: number): boolean {
    if (!this.pending.has(nonce) || this.pending.get(nonce) !== sentAt) return false
    this.pending.delete(nonce)
    const receivedAt = this.now()
    if (this.burstLeft === 0 && receivedAt - sentAt > clockResyncRttMs) {
      this.syncNow()
      return true
    }
    this.samples = [...this.samples, { sentAt, serverTs, receivedAt }].slice(-clockSamples)
    const estimate = estimateClockOffset(this.samples)
    if (estimate) {
      this.offsetMs = estimate.offsetMs
      this.rttMs = estimate.rttMs
    }
    if (this.burstLeft > 0) {
      this.burstLeft -= 1
      if (this.burstLeft > 0) this.ping()
      // On a slow line some answers are still coming: later they would count as slow and start another burst.
      else this.pending.clear()
    }
    return true
  }
}

/** The clock that the whole page shares. */
export const cinemaClock = new ClockSync({
  send: (n, c) => gateway.send(GatewayOp.CINEMA, { t: 'ping', n, c }),
})

/** Sets the clock by an answer of the REST interface, which counts until the first ping has been answered. */
export function seedClock(serverNow: number, receivedAt: number = Date.now()): void {
  cinemaClock.seed(serverNow, receivedAt)
}
