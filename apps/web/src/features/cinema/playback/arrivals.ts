import { CINEMA_LIMITS } from '@kelva/contract/cinema'

const { driftOkMs, driftSeekMs } = CINEMA_LIMITS
/** How late a film is after a start, and after a seek nearby or far away. These hold until the player has shown its own. */
const USUAL_DELAYS_MS = { start: 0, near: 100, far: 300 }
/** After a start or a seek, even this is made good; later only `driftOkMs` is. */
const ROUGH_MS = 75

export type Move = keyof typeof USUAL_DELAYS_MS

/**
 * A film stands while its player starts or seeks. This learns for how long, so that the next move can be aimed ahead by as
 * much: a player whose seeks take longer than the drift that it may have would otherwise seek without end.
 */
export class Arrivals {
  private readonly delays = { ...USUAL_DELAYS_MS }
  private awaited: { move: Move; aheadMs: number } | null = null
  private isRefining = false

  delayOf(move: Move): number {
    return this.delays[move]
  }

  expect(move: Move, aheadMs: number): void {
    this.awaited = { move, aheadMs }
  }

  /** Looks where the film is after the last move, and tells whether that should be made better. */
  isRough(driftMs: number): boolean {
    const { awaited } = this
    this.awaited = null
    // So far behind it was no delay but a stall; a shorter one may hide in any of them, so each counts by half.
    if (awaited && driftMs > -driftSeekMs) {
      const delay = Math.min(driftSeekMs, Math.max(0, awaited.aheadMs - driftMs))
      this.delays[awaited.move] = (this.delays[awaited.move] + delay) / 2
    }
    const distance = Math.abs(driftMs)
    // Once is enough: some players never arrive twice at the same place.
    this.isRefining = awaited !== null && distance > ROUGH_MS && distance < driftOkMs && !this.isRefining
    return this.isRefining
  }
}
