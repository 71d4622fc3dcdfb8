/** The arena as its staff look after it: how it is doing, its games, and who plays foul. */

import type { ARENA_PLATFORMS, ArenaMode, ArenaTrustBand } from '../arena'
import type { IsoTime, Snowflake } from '../records'
import type { StaffPerson } from './governance'

/** How many people of a group of newcomers were there again some time later. */
export interface Retention {
  rate: number | null
  retained: number
  cohort: number
}

/** Rates are from 0 to 1, and null where there is nothing to divide. */
export interface ArenaOverviewStats {
  days: number
  live: { searching: number; proposals: number; activeSessions: number; openListings: number }
  readyCheck: { acceptRate: number | null; accepted: number; answers: number }
  sessions: { share: number | null; over10Min: number; started: number }
  ratings: { rematchRate: number | null; counted: number }
  /** `share` is the part that still plays in its second week. */
  squads: { formed: number; share: number | null; checked: number }
  reviewFlags: { opened: number; open: number }
  waits: {
    gameId: Snowflake
    gameName: string
    mode: ArenaMode
    matches: number
    medianSeconds: number | null
    p90Seconds: number | null
  }[]
  bands: Record<ArenaTrustBand, number>
  retention: Record<'arena' | 'others', Record<'d7' | 'd30', Retention>>
}

/** Several teams have complained about the same player. */
export interface ArenaReviewFlag {
  id: Snowflake
  user: StaffPerson
  /** The number of matches with complaints. */
  sessions: number
  createdAt: IsoTime
  /** Anything but `OPEN` is closed. */
  status: string
  restricted: boolean
  /** Null for good. */
  restrictedUntil: IsoTime | null
}

export interface ArenaReviewFlagPage {
  flags: ArenaReviewFlag[]
  next: string | null
}

export interface FlagRater {
  sessionId: Snowflake
  user: StaffPerson
  reasonCodes: string[]
}

export interface ArenaUserTrust {
  score: number | null
  countedRatings: number
  sessions: number
  ratingsReceived: number
  ratingsGiven: number
  restriction?: { until: IsoTime | null } | null
}

export interface StaffArenaGame {
  id: Snowflake
  slug: string
  name: string
  shortName: string
  image?: { url: string } | null
  enabled: boolean
  position: number
  platforms: (typeof ARENA_PLATFORMS)[number][]
  teamSizes: number[]
  regions: string[]
  modes: { code: ArenaMode; enabled: boolean; rankRequired: boolean }[]
  /** Lowest first. */
  ranks: { id: Snowflake; name: string }[]
  roles: { id: Snowflake; name: string; maxPerTeam: number | null }[]
  /** Players who have said how they play it. */
  profiles: number
}
