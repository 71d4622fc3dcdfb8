/** Finds people who fit together: by rank, role, trust and how long they have waited. */

import type { ArenaMode } from '@kelva/contract/arena'
import { MINUTE_MS, SECOND_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { ArenaSettings } from '@kelva/contract/staff/settings'
import type { Ticket } from './state'

/** More candidates than this are not weighed for one team. */
const CANDIDATES_MAX = 20
const LONG_WAIT_MS = 5 * MINUTE_MS

export interface Player {
  userId: Snowflake
  rankIndex: number | null
  roleIds: readonly Snowflake[]
  /** Null for a new player. */
  trust: number | null
  hasMic: boolean
  speaksTurkish: boolean
}

/** One player or party that looks for a team. */
export interface Search {
  /** Null for sample people, who only fill up. */
  ticketId: Snowflake | null
  players: readonly Player[]
  gameId: Snowflake
  mode: ArenaMode
  region: string
  pool: 'ADULT' | 'TEEN'
  teamSize: number
  /** Ranks above and below. */
  range: number
  micRequired: boolean
  minTrust: number | null
  turkishOnly: boolean
  waitedMs: number
}

export type KeptApart = (a: Snowflake, b: Snowflake) => boolean

/** How many ranks above and below a search looks by now. */
export function rangeOf(
  { rankRangeStart, rankWidenSeconds, rankRangeMaxRanked, rankRangeMaxOther }: ArenaSettings,
  { mode, since, isWidened }: Pick<Ticket, 'mode' | 'since' | 'isWidened'>,
  now: number,
): number {
  const max = mode === 'RANKED' ? rankRangeMaxRanked : rankRangeMaxOther
  const widened = rankRangeStart + Math.floor(Math.max(0, now - since) / (rankWidenSeconds * SECOND_MS))
  return isWidened ? 2 * max : Math.min(max, widened)
}

/** A full team around the given search, or null while the right people are missing. */
export function findTeam(
  settings: ArenaSettings,
  seed: Search,
  others: readonly Search[],
  areKeptApart: KeptApart,
): Search[] | null {
  const fits = (a: Search, b: Search) => fitTogether(settings, a, b, areKeptApart)
  const candidates = others
    .filter((other) => other !== seed && fits(seed, other))
    .map((search) => ({ search, score: scoreOf(settings, seed, search) }))
    .sort((a, b) => Number(a.search.ticketId === null) - Number(b.search.ticketId === null) || b.score - a.score)
    .slice(0, CANDIDATES_MAX)
    .map(({ search }) => search)

  const complete = (team: Search[], missing: number, from: number): Search[] | null => {
    if (missing === 0) return team
    for (let index = from; index < candidates.length; index++) {
      const next = candidates[index]!
      if (next.players.length > missing || !team.every((member) => fits(member, next))) continue
      const found = complete([...team, next], missing - next.players.length, index + 1)
      if (found) return found
    }
    return null
  }
  return complete([seed], seed.teamSize - seed.players.length, 0)
}

function fitTogether(settings: ArenaSettings, a: Search, b: Search, areKeptApart: KeptApart): boolean {
  const isSameMatch =
    a.gameId === b.gameId &&
    a.mode === b.mode &&
    a.region === b.region &&
    a.pool === b.pool &&
    a.teamSize === b.teamSize
  if (!isSameMatch || !welcomes(settings, a, b) || !welcomes(settings, b, a)) return false
  const range = Math.min(a.range, b.range)
  return a.players.every((one) =>
    b.players.every(
      (other) =>
        rankDistance(one, other) <= range &&
        hasLowTrust(settings, one) === hasLowTrust(settings, other) &&
        !areKeptApart(one.userId, other.userId),
    ),
  )
}

const welcomes = (settings: ArenaSettings, { micRequired, minTrust, turkishOnly }: Search, { players }: Search) =>
  players.every(
    (player) =>
      (!micRequired || player.hasMic) &&
      (!turkishOnly || player.speaksTurkish) &&
      (minTrust === null || meetsTrust(settings, player.trust, minTrust)),
  )

/** New players have no score yet; they may come where not much is asked for. */
export const meetsTrust = ({ newPlayerMaxMinTrust }: ArenaSettings, trust: number | null, minTrust: number): boolean =>
  trust === null ? minTrust <= newPlayerMaxMinTrust : trust >= minTrust

export const hasLowTrust = ({ lowTrustBelow }: ArenaSettings, { trust }: Pick<Player, 'trust'>): boolean =>
  trust !== null && trust < lowTrustBelow

/** Players without a rank are near everybody; modes that need a rank do not admit them. */
const rankDistance = (a: Player, b: Player): number =>
  a.rankIndex === null || b.rankIndex === null ? 0 : Math.abs(a.rankIndex - b.rankIndex)

const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / (values.length || 1)

function scoreOf({ scoreWeights }: ArenaSettings, seed: Search, other: Search): number {
  const { rank, role, trust, wait } = scoreWeights
  const pairs = seed.players.flatMap((one) => other.players.map((another) => [one, another] as const))
  const taken = new Set(seed.players.flatMap(({ roleIds }) => roleIds))
  const rankCloseness = 1 - mean(pairs.map(([a, b]) => rankDistance(a, b))) / (seed.range + 1)
  const roleVariety = mean(
    other.players.map(({ roleIds }) => Number(!roleIds.length || roleIds.some((roleId) => !taken.has(roleId)))),
  )
  const trustCloseness = 1 - mean(pairs.map(([a, b]) => Math.abs((a.trust ?? 70) - (b.trust ?? 70)))) / 100
  const patience = Math.min(1, other.waitedMs / LONG_WAIT_MS)
  return rank * rankCloseness + role * roleVariety + trust * trustCloseness + wait * patience
}

/** Assigns a different role to everybody, as far as they play it; players who play any get the remaining ones. */
export function dealRoles(
  players: readonly Pick<Player, 'userId' | 'roleIds'>[],
  roleIds: readonly Snowflake[],
): Map<Snowflake, Snowflake | null> {
  const dealt = new Map<Snowflake, Snowflake | null>()
  const free = new Set(roleIds)
  const take = (userId: Snowflake, roleId: Snowflake | undefined) => {
    dealt.set(userId, roleId ?? null)
    if (roleId) free.delete(roleId)
  }
  // The less choice somebody has, the sooner it is their turn.
  const choosers = players.filter((player) => player.roleIds.length).sort((a, b) => a.roleIds.length - b.roleIds.length)
  for (const { userId, roleIds: own } of choosers) take(userId, own.find((roleId) => free.has(roleId)) ?? own[0])
  for (const { userId, roleIds: own } of players) if (!own.length) take(userId, [...free][0])
  return dealt
}
