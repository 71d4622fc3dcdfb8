/** How far a player is from where it should be, and how that is corrected. Positive drift is ahead. */
import { CINEMA_LIMITS } from '@kelva/contract/cinema'

const { driftOkMs, driftSeekMs, driftSettleMs, rateSlow, rateFast } = CINEMA_LIMITS

export type DriftAction = { action: 'none'; rate: 1 } | { action: 'rate'; rate: number } | { action: 'seek' }

/** A small drift is corrected by a slightly different speed, which nobody hears; a larger one by a seek. */
export function decideDriftAction(driftMs: number, rate: number, canChangeRate = true): DriftAction {
  const distance = Math.abs(driftMs)
  if (distance > driftSeekMs) return { action: 'seek' }
  const correction = { action: 'rate', rate: driftMs > 0 ? rateSlow : rateFast } as const
  if (rate !== 1) return distance < driftSettleMs ? { action: 'rate', rate: 1 } : correction
  if (distance < driftOkMs) return { action: 'none', rate: 1 }
  return canChangeRate ? correction : { action: 'seek' }
}

/** The largest distance in the salon; null while nobody has reported one. */
export function maxDrift(mine: number | null, others: readonly number[]): number | null {
  const distances = (mine === null ? others : [mine, ...others]).map(Math.abs)
  return distances.length > 0 ? Math.max(...distances) : null
}
