/** How much others like to play with somebody, from the ratings of those who really did. */

import type { ArenaTrustBand, TrustSummary } from '@kelva/contract/arena'
import { DAY_MS, MINUTE_MS, SECOND_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { World } from '../state'
import { isOpen, pairKey, type RatingState } from './state'

/**
 * Turns ratings and past sessions into a score from which a band follows. `countedRatings` picks
 * the ratings that count, and `trustSummary` blends them with how often somebody stayed to the end
 * and came on time. `voteWeight` goes the other way and uses the rater's own summary to weigh a
 * vote. The summary reads the weight stored with a rating and never calls `voteWeight`, so the two
 * cannot run in circles.
 */
const TAGS_SHOWN = 5
const HINTS_SHOWN = 2

/** The ratings that count: of people who talked for long enough, one a week from each. */
export function countedRatings({ arena, now, staff }: World, userId: Snowflake): RatingState[] {
  const { minOverlapSeconds, pairRatingDays, ratingDelayMinutes } = staff.setting('arena')
  const latest = new Map<Snowflake, number>()
  // Filtering first makes a new array, so the sort leaves the stored order alone. The last filter
  // needs the oldest first.
  return arena.ratings
    .filter((rating) => rating.userId === userId && rating.at <= now() - ratingDelayMinutes * MINUTE_MS)
    .sort((a, b) => a.at - b.at)
    .filter(({ teamId, raterId, at }) => {
      const talkedMs = arena.teams.get(teamId)?.together.get(pairKey(raterId, userId)) ?? 0
      // Measured from the last rating that counted. With 7 days, ratings on days 0, 5 and 8 from
      // one person count on days 0 and 8.
      const isAgain = at - (latest.get(raterId) ?? Number.NEGATIVE_INFINITY) < pairRatingDays * DAY_MS
      // A rating without enough talk is dropped before it is remembered, so it does not block a
      // later one.
      if (talkedMs < minOverlapSeconds * SECOND_MS || isAgain) return false
      latest.set(raterId, at)
      return true
    })
}

/**
 * Nothing to judge counts as full marks, so nobody loses points for having no sessions yet.
 */
const share = <Item>(items: readonly Item[], holds: (item: Item) => boolean) =>
  items.length ? items.filter(holds).length / items.length : 1

/**
 * The limits are inclusive and must fall from very good to medium, as the first match wins.
 */
export function bandOf({ staff }: World, score: number): ArenaTrustBand {
  const { bandVeryGood, bandGood, bandMedium } = staff.setting('arena')
  if (score >= bandVeryGood) return 'very_good'
  if (score >= bandGood) return 'good'
  return score >= bandMedium ? 'medium' : 'low'
}

/** How many different people chose each code, the most frequent first. */
function tally(ratings: readonly RatingState[], codesOf: (rating: RatingState) => readonly string[]) {
  const raters = new Map<string, Set<Snowflake>>()
  for (const rating of ratings) {
    // A set for each code, so somebody who chose it in several ratings counts once.
    for (const code of codesOf(rating)) raters.set(code, (raters.get(code) ?? new Set()).add(rating.raterId))
  }
  return [...raters].map(([code, { size }]) => ({ code, count: size })).sort((a, b) => b.count - a.count)
}

export function trustSummary(world: World, userId: Snowflake): TrustSummary {
  const settings = world.staff.setting('arena')
  const { trustWeights: weights, trustPrior: prior, trustPriorWeight: priorWeight, friendWeight } = settings
  const halfLifeMs = settings.trustHalfLifeDays * DAY_MS
  const punctualMs = settings.punctualMinutes * MINUTE_MS
  const ratings = countedRatings(world, userId)
  const weighed = ratings.map(({ raterId, rematch, at, weight: own = 1 }) => {
    // Halves with each half-life. At 90 days, a rating of weight 1 from 180 days ago counts 0.25,
    // and with a friend weight of 0.5 only 0.125.
    const weight = own * 0.5 ** ((world.now() - at) / halfLifeMs) * (world.friends(raterId, userId) ? friendWeight : 1)
    return { weight, yes: rematch ? weight : 0 }
  })
  const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0)
  // Sessions still open have no outcome yet, and watching as a guest is not playing. The teams are
  // stored oldest first, so the slice keeps the latest.
  const played = [...world.arena.teams.values()]
    .filter((team) => !isOpen(team))
    .flatMap((team) =>
      team.members.flatMap((member) => (member.userId === userId && !member.guest ? { team, member } : [])),
    )
    .slice(-settings.trustRecentSessions)
  // The prior acts like earlier votes and softens the first real ones. With a prior of 0.8 and
  // weight 4, one full "no" gives 3.2 / 5 = 0.64 and not 0. Somebody who never arrived counts as
  // late.
  const components = {
    rematch:
      (prior * priorWeight + sum(weighed.map(({ yes }) => yes))) /
      (priorWeight + sum(weighed.map(({ weight }) => weight))),
    completion: share(played, ({ member }) => member.leftAt === null),
    punctuality: share(played, ({ member }) => (member.arrivedAt ?? Infinity) - member.joinedAt <= punctualMs),
  }
  // The parts lie between 0 and 1. Weights of 0.6, 0.3 and 0.1 with parts 0.8, 1 and 0.5 give 83.
  const score = Math.round(
    100 *
      (weights.rematch * components.rematch +
        weights.completion * components.completion +
        weights.punctuality * components.punctuality),
  )
  // Too few ratings hide the score and the band, while the components, tags and hints are still
  // returned.
  const isNew = ratings.length < settings.trustMinRatings
  const tags = tally(ratings, ({ tagCodes }) => tagCodes).filter(({ count }) => count >= settings.minTagRaters)
  return {
    score: isNew ? null : score,
    band: isNew ? 'new' : bandOf(world, score),
    minRatings: settings.trustMinRatings,
    countedRatings: ratings.length,
    components,
    topTags: tags.slice(0, TAGS_SHOWN).flatMap(({ code, count }) => {
      // A code that is no longer in the settings drops out after the cut, so fewer tags may be
      // shown.
      const tag = settings.tags.find((one) => one.code === code)
      return tag ? { ...tag, count } : []
    }),
    hints: tally(ratings, ({ reasonCodes }) => reasonCodes)
      .slice(0, HINTS_SHOWN)
      .map(({ code }) => code),
  }
}

/** The weight of a vote: more from people whom others trust, less from those who have just joined. */
export function voteWeight(world: World, raterId: Snowflake): number {
  const { raterWeights, newAccountDays, newAccountWeight } = world.staff.setting('arena')
  const { veryGood, normal, low, newPlayer } = raterWeights
  const byBand = { very_good: veryGood, good: normal, medium: normal, low, new: newPlayer }
  const since = Date.parse(world.accounts.get(raterId)?.user.createdAt ?? '')
  const isYoung = world.now() - since < newAccountDays * DAY_MS
  // Both factors apply together: a band weight of 0.5 and a new account's 0.5 make 0.25.
  return byBand[trustSummary(world, raterId).band] * (isYoung ? newAccountWeight : 1)
}
