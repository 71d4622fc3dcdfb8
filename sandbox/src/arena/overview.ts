/** How the arena is doing, in numbers for its staff. */

import { ARENA_TRUST_BANDS } from '@kelva/contract/arena'
import { DAY_MS, WEEK_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { snowflakeTime } from '@kelva/contract/snowflake'
import type { ArenaOverviewStats, Retention } from '@kelva/contract/staff/arena'
import type { World } from '../state'
import { trustOf } from './players'
import { isOpen } from './state'
import { bandOf, countedRatings } from './trust'

/**
 * Works out the arena's figures from the world's current records on each call. A start time, the
 * given number of days before now, bounds the figures about past events, while the live counts,
 * open flags and trust bands show the present state. Squads and returning people are judged only
 * once the time in which they could last or come back is over, so their groups lie further back
 * than the period itself. Shares come with the counts behind them and are null when there was
 * nothing to count.
 */
const LONG_SESSION_MS = 10 * 60_000

/**
 * Null keeps "nothing to measure" apart from a real share of 0, and avoids the NaN of 0 / 0.
 */
const shareOf = (part: number, whole: number) => (whole === 0 ? null : part / whole)

/** The value below which the given share of all values is. */
export function quantile(values: readonly number[], part: number): number | null {
  // Sorts a copy, as the caller's list is read-only. With 10 values, 0.5 picks index 5, the upper
  // of the two middle ones, and 0.9 picks index 9, the largest. An empty list gives null.
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * part)] ?? null
}

export function arenaOverview(world: World, days: number): ArenaOverviewStats {
  const { arena } = world
  const now = world.now()
  const since = now - days * DAY_MS
  const isRecent = ({ at }: { at: number }) => at >= since

  const answers = arena.readyAnswers.filter(isRecent)
  const accepted = answers.filter((answer) => answer.accepted).length
  // A team still running counts with its time so far. One that began 3 minutes ago is in the total
  // but not yet among the long ones.
  const started = [...arena.teams.values()].flatMap(({ startedAt, endedAt }) =>
    startedAt !== null && startedAt >= since ? [(endedAt ?? now) - startedAt] : [],
  )
  const over10Min = started.filter((ms) => ms > LONG_SESSION_MS).length
  // A set, so that somebody with both a profile and a sample entry has their ratings and trust
  // counted once.
  const players = new Set([...arena.profiles.keys(), ...arena.samplePlayers.keys()])
  const ratings = [...players].flatMap((userId) => countedRatings(world, userId)).filter(isRecent)
  // Squads get their time of forming from their id, which lets isRecent work on them as on the
  // other records.
  const squads = [...arena.squads.values()].map((squad) => ({ ...squad, at: snowflakeTime(squad.id) }))
  // The period moved back by two weeks, so that each squad has its whole second week behind it.
  // For 7 days these are squads formed 21 to 14 days ago.
  const grown = squads.filter(({ at }) => at >= since - 2 * WEEK_MS && at <= now - 2 * WEEK_MS)
  // One day of talk in the second week is enough; the end of that week no longer counts.
  const lasting = grown.filter(({ at, talkedMs }) =>
    [...talkedMs.keys()].some((day) => Date.parse(day) >= at + WEEK_MS && Date.parse(day) < at + 2 * WEEK_MS),
  )
  const flags = [...arena.reviewFlags.values()]

  return {
    days,
    live: {
      searching: [...arena.tickets.values()].reduce((sum, { userIds }) => sum + userIds.length, 0),
      proposals: arena.proposals.size,
      activeSessions: [...arena.teams.values()].filter(isOpen).length,
      openListings: [...arena.listings.values()].filter(({ isClosed }) => !isClosed).length,
    },
    readyCheck: { acceptRate: shareOf(accepted, answers.length), accepted, answers: answers.length },
    sessions: { share: shareOf(over10Min, started.length), over10Min, started: started.length },
    ratings: {
      rematchRate: shareOf(ratings.filter(({ rematch }) => rematch).length, ratings.length),
      counted: ratings.length,
    },
    squads: {
      formed: squads.filter(isRecent).length,
      share: shareOf(lasting.length, grown.length),
      checked: grown.length,
    },
    reviewFlags: {
      opened: flags.filter(({ createdAt }) => createdAt >= since).length,
      open: flags.filter((flag) => flag.isOpen).length,
    },
    waits: waitsOf(world, since),
    bands: bandsOf(world, players),
    retention: retentionOf(world, since),
  }
}

function waitsOf({ arena }: World, since: number): ArenaOverviewStats['waits'] {
  return [...arena.games.values()].flatMap(({ id: gameId, name: gameName, modes }) =>
    modes.flatMap(({ code: mode }) => {
      const waits = arena.waits.filter((wait) => wait.at >= since && wait.gameId === gameId && wait.mode === mode)
      const seconds = waits.map((wait) => wait.seconds)
      // Modes without a match get no row, so both quantiles below have at least one value to pick
      // from.
      if (seconds.length === 0) return []
      const [medianSeconds, p90Seconds] = [quantile(seconds, 0.5), quantile(seconds, 0.9)]
      return [{ gameId, gameName, mode, matches: seconds.length, medianSeconds, p90Seconds }]
    }),
  )
}

function bandsOf(world: World, players: Iterable<Snowflake>): ArenaOverviewStats['bands'] {
  // Starting each band at 0 keeps empty bands in the result and lets the loop count up without a
  // check. The list has to contain 'new' too, or counting it would give NaN.
  const bands = Object.fromEntries(ARENA_TRUST_BANDS.map((band) => [band, 0])) as ArenaOverviewStats['bands']
  for (const userId of players) {
    const score = trustOf(world, userId)
    bands[score === null ? 'new' : bandOf(world, score)]++
  }
  return bands
}

/** People are there whenever they write or play. */
function retentionOf(world: World, since: number): ArenaOverviewStats['retention'] {
  // Joining a team goes into both maps, writing only into seen. So played decides who is a player,
  // and seen decides who came back.
  const played = new Map<Snowflake, number[]>()
  const seen = new Map<Snowflake, number[]>()
  const add = (times: Map<Snowflake, number[]>, userId: Snowflake, at: number) => {
    const known = times.get(userId)
    if (known) known.push(at)
    else times.set(userId, [at])
  }
  for (const { members } of world.arena.teams.values()) {
    for (const { userId, joinedAt } of members) {
      add(played, userId, joinedAt)
      add(seen, userId, joinedAt)
    }
  }
  for (const { authorId, createdAt } of [...world.messages.values()].flat()) {
    if (authorId && world.accounts.has(authorId)) add(seen, authorId, Date.parse(createdAt))
  }

  /** Counts players whose week for coming back ended in the period. */
  const after = (firstDays: ReadonlyMap<Snowflake, number>, days: number): Retention => {
    const cohort = [...firstDays].filter(([, first]) => {
      // Someone first there on day 0 has days 7 to 14 to come back for the 7-day figure. They join
      // the group when day 14 falls in the period, never while their week is still running.
      const weekEnds = first + days * DAY_MS + WEEK_MS
      return weekEnds >= since && weekEnds <= world.now()
    })
    const retained = cohort.filter(([userId, first]) => {
      const from = first + days * DAY_MS
      // Once within the week is enough, and a message counts as much as a team, for players too.
      return seen.get(userId)?.some((at) => at >= from && at < from + WEEK_MS)
    }).length
    return { rate: shareOf(retained, cohort.length), retained, cohort: cohort.length }
  }
  const group = (isPlayer: boolean) => {
    // Whoever has ever joined a team is left out of the others, even if they wrote long before.
    // For players the first day is their first team, not their first message.
    const times = isPlayer ? played : [...seen].filter(([userId]) => !played.has(userId))
    const firstDays = new Map([...times].map(([userId, all]) => [userId, Math.min(...all)]))
    return { d7: after(firstDays, 7), d30: after(firstDays, 30) }
  }
  return { arena: group(true), others: group(false) }
}
