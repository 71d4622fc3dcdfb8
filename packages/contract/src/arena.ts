/** Finding teammates for online games: what page and platform agree on. */

import type { LocalizedText } from './localizedText'
import type { MarketImage } from './market'
import type { IsoTime, Snowflake, User } from './records'

export const ARENA_MODES = ['RANKED', 'NORMAL', 'CASUAL'] as const
export type ArenaMode = (typeof ARENA_MODES)[number]

export const ARENA_PLATFORMS = ['PC', 'MOBILE', 'CONSOLE'] as const

export const ARENA_LANGUAGES = ['any', 'tr', 'en'] as const
export type ArenaLanguage = (typeof ARENA_LANGUAGES)[number]

export const ARENA_LISTING_TABS = ['all', 'friends', 'community'] as const
export type ArenaListingTab = (typeof ARENA_LISTING_TABS)[number]

export const ARENA_TRUST_BANDS = ['new', 'very_good', 'good', 'medium', 'low'] as const
export type ArenaTrustBand = (typeof ARENA_TRUST_BANDS)[number]

/** Days that the staff's overview can look back. */
export const ARENA_OVERVIEW_DAYS = [7, 30, 90] as const

/** Characters for texts, counts otherwise. */
export const ARENA_LIMITS = {
  descriptionMax: 120,
  partyCodeMax: 64,
  teamSizeMax: 8,
  gamesMax: 60,
  ranksMax: 60,
  rolesMax: 12,
  regionsMax: 12,
  profileRolesMax: 3,
  listingExtensionsMax: 3,
  listingsPage: 50,
} as const

// ── Games ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface ArenaGame {
  id: Snowflake
  slug: string
  name: string
  image: MarketImage | null
  modes: { code: ArenaMode; rankRequired: boolean }[]
  regions: string[]
  teamSizes: number[]
  /** `rankIndex` runs from 1, the lowest. */
  ranks: { id: Snowflake; name: string; rankIndex: number }[]
  roles: { id: Snowflake; name: string }[]
  /** People in the queue now. */
  searching: number
  openListings: number
}

export interface ArenaGameProfile {
  gameId: Snowflake
  rankId: Snowflake | null
  roleIds: Snowflake[]
  region: string
}

export interface ArenaEligibility {
  ok: boolean
  reason: 'unverified' | 'teen_closed' | 'no_birth_date' | 'underage' | 'suspended' | 'restricted' | 'cooldown' | null
  verifyAvailable: boolean
  /** Adults and teenagers are never brought together. */
  pool?: 'ADULT' | 'TEEN'
}

export interface ArenaCatalog {
  games: ArenaGame[]
  regions: { code: string; label: LocalizedText }[]
  profiles: ArenaGameProfile[]
  eligibility: ArenaEligibility
  limits: { listingMinutes: number }
  /** The open room of the user's team. */
  activeSessionId: Snowflake | null
}

// ── The queue ───────────────────────────────────────────────────────────────────────────────────────────────────────

export interface ArenaTicket {
  gameId: Snowflake
  /** Only `SEARCHING` can be cancelled. */
  status: string
  since: IsoTime
  /** Ranks above and below the user's own. */
  range: number
  prompt: 'widen' | null
}

export interface ArenaParty {
  id: Snowflake
  gameId: Snowflake
  leader: User
  members: { user: User; accepted: boolean }[]
}

export interface ArenaPartyInvite {
  id: Snowflake
  gameId: Snowflake
  leader: User
}

export interface ProposalMember {
  user: User
  me: boolean
  rankName: string | null
  roleName: string | null
  trustScore: number | null
}

/** A team that was found; everybody in it still has to accept. */
export interface MatchProposal {
  id: Snowflake
  status: string
  expiresAt: IsoTime
  myResponse: string
  gameName: string
  mode: ArenaMode
  foundInSeconds: number
  avgTrust: number | null
  traits: { mic: boolean; turkish: boolean; trust80: boolean }
  members: ProposalMember[]
  accepted: number
  total: number
}

export interface ArenaQueueState {
  ticket: ArenaTicket | null
  party: ArenaParty | null
  partyInvites: ArenaPartyInvite[]
  proposal: MatchProposal | null
  cooldownUntil: IsoTime | null
}

// ── Listings ────────────────────────────────────────────────────────────────────────────────────────────────────────

export type ListingRefusal =
  | 'own'
  | 'closed'
  | 'full'
  | 'pool'
  | 'community'
  | 'profile'
  | 'rank'
  | 'mic'
  | 'language'
  | 'trust'
  | 'busy'
  | 'rejected'

export interface ArenaListing {
  id: Snowflake
  gameId: Snowflake
  mode: ArenaMode
  status: string
  slotsFilled: number
  slotsTotal: number
  /** Values of `rankIndex`; null has no bound. */
  rankMin: number | null
  rankMax: number | null
  neededRoleIds: Snowflake[]
  micRequired: boolean
  language: ArenaLanguage
  community: { name: string } | null
  description: string
  expiresAt: IsoTime
  avgTrust: number | null
  members: User[]
  sessionId: Snowflake | null
  mine: {
    owner: boolean
    request: 'PENDING' | 'ACCEPTED' | null
    refusal: ListingRefusal | null
    pendingRequests: number
    extensionsLeft: number
  }
}

export interface ArenaListingRequest {
  user: User
  rankName: string | null
  roleNames: string[]
  hasMic: boolean
}

// ── Teams ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface ArenaSession {
  id: Snowflake
  name: string
  status: 'FORMING' | 'ACTIVE' | 'ENDED' | 'CLOSED'
  source: 'QUEUE' | 'LISTING'
  gameId: Snowflake
  gameName: string
  mode: ArenaMode
  channelId: Snowflake
  members: { user: User; guest: boolean; left: boolean; roleId: Snowflake | null }[]
  /** The code of the game's own party or lobby. */
  partyCode: string | null
  startedAt: IsoTime | null
  endedAt: IsoTime | null
  closesAt: IsoTime | null
  guestsLeft: number
}

export interface ArenaSquads {
  squads: {
    id: Snowflake
    name: string
    gameId: Snowflake
    gameName: string
    channelId: Snowflake
    members: User[]
  }[]
  invites: {
    id: Snowflake
    sessionName: string
    gameName: string
    expiresAt: IsoTime
    others: { user: User; accepted: boolean }[]
  }[]
}

export interface RecentTeammate {
  user: User
  gameId: Snowflake
  gameName: string
  playedAt: IsoTime
  matches: number
}

// ── Ratings and trust ───────────────────────────────────────────────────────────────────────────────────────────────

export interface CodedLabel {
  code: string
  label: LocalizedText
}

export interface TeammateRating {
  rematch: boolean
  tagCodes: string[]
  reasonCodes: string[]
}

export interface RatingForm {
  open: boolean
  deadline: IsoTime | null
  sessionName: string
  gameName: string
  zelReward: number | null
  squadsOpen: boolean
  createSquad: boolean
  tags: CodedLabel[]
  reasons: CodedLabel[]
  members: { user: User; roleName: string | null; mine: TeammateRating | null }[]
}

export interface PendingRating {
  sessionId: Snowflake
  sessionName: string
  gameName: string
  unrated: number
  deadline: IsoTime
}

export interface TrustSummary {
  /** 0 to 100; null while too few have rated. */
  score: number | null
  band: ArenaTrustBand
  minRatings: number
  countedRatings: number
  /** Shares from 0 to 1. */
  components: { rematch: number; completion: number; punctuality: number }
  topTags: (CodedLabel & { count: number })[]
  hints: string[]
  zelThisWeek?: number | null
}
