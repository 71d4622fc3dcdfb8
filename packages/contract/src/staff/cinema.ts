/** How people watch films together, as the platform's staff follow it. */

import type { SalonType } from '../cinema'
import type { IsoTime, Snowflake } from '../records'

/** A missing type has no measurements; the same goes for every null below. */
type ByType = Partial<Record<SalonType, number>>

/** GET /staff/cinema/overview */
export interface CinemaOverview {
  salons: { total: number; open: number; byType: ByType }
  durationMin: { average: number | null; byType: ByType }
  /** How far players of one salon were apart. */
  drift: { averageMs: number | null; p95Ms: number | null; sessions: number; over1sShare: number | null }
  /** How often the film stopped for somebody who had to load it. */
  bufferPausesPerHour: number | null
  /** The share of pairs that opened another salon within a week; 0 to 1, like every share. */
  duoReturnShare: number | null
  showings: { count: number; averageViewers: number | null; afterBreakRetention: number | null }
  /** Reports of films that nobody may show. */
  copyright: { total: number; open: number; actioned: number; dismissed: number }
  /** Communities that may open no salons. */
  suspended: { id: Snowflake; name: string; since: IsoTime; reason: string | null }[]
}
