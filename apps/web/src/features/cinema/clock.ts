/** The server's clock as this page knows it. Films run by it, since no two devices agree on the time. */
import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import { GatewayOp } from '@kelva/contract/protocol'
import { gateway } from '../../core/gateway/gateway'

const { clockSamples, clockRefreshMs, clockResyncRttMs } = CINEMA_LIMITS
/** In a burst, an answer that takes longer counts as lost. */
const LOST_PONG_MS = 1000
const NONCES = 1000
/** A device's clock that moves by more against its steady one has been set. */
const CLOCK_SET_MS = 100

export interface ClockSample {
  sentAt: number
  serverTs: number
  receivedAt: number
}

export interface ClockEstimate {
  /** The server's time less this device's. */
  offsetMs: number
  rttMs: number
}

/** From the fastest answer, which leaves the least room for the two ways to differ. */
export function estimateClockOffset(samples: readonly ClockSample[]): ClockEstimate | null {
  let best: ClockEstimate | null = null
  for (const { sentAt, serverTs, receivedAt } of samples) {
    const rttMs = Math.max(0, receivedAt - sentAt)
    if (!best || rttMs < best.rttMs) best = { offsetMs: serverTs + rttMs / 2 - receivedAt, rttMs }
  }
  return best
}

interface ClockOptions {
  /** Transmits a ping, whose answer comes back through `onPong`. */
  send: (nonce: number, sentAt: number) => void
  now?: () => number
  /** Runs evenly, whatever is done to the device's clock. */
  steadyNow?: () => number
  /** Tells this page's pings from those of other tabs, whose answers arrive here too. */
  nonceBase?: number
}

/** Measures in bursts of pings, each sent when the one before has been answered; then one a minute keeps it fresh. */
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
  /** The device's clock less the steady one, when this was last measured. */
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

  /** A first idea of the server's time, until a ping has been answered. */
  seed(serverNow: number, receivedAt: number): void {
    if (!this.synced) this.offsetMs = serverNow - receivedAt
  }

  /** Starts a burst. The last estimate holds until its first answer. */
  syncNow(): void {
    this.samples = []
    // Answers to earlier pings would mix what was measured before the clock was set with what comes now.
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

  /** To be called every second or so. */
  tick(): void {
    const wasSet = Math.abs(this.now() - this.steadyNow() - this.clockSetting) > CLOCK_SET_MS
    const sincePing = this.now() - this.lastPingAt
    // What was measured before the clock was set would hold the film minutes away.
    if (wasSet) this.syncNow()
    else if (this.burstLeft > 0 ? sincePing > LOST_PONG_MS : sincePing >= clockRefreshMs) this.ping()
  }

  /** Takes an answer, and tells whether it was to a ping of this page. */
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
      // On a slow line some are still on their way: later they would count as slow, and start the next burst.
      else this.pending.clear()
    }
    return true
  }
}

/** The one clock of the page. */
export const cinemaClock = new ClockSync({
  send: (n, c) => gateway.send(GatewayOp.CINEMA, { t: 'ping', n, c }),
})

/** Sets the clock by an answer of the REST interface, which counts until the first ping has been answered. */
export function seedClock(serverNow: number, receivedAt: number = Date.now()): void {
  cinemaClock.seed(serverNow, receivedAt)
}
