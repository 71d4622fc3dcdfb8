/** What good company in the arena earns in ZEL. */
import { SECOND_MS } from '@kelva/contract/durations'
import type { EarnRuleCode } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import { isOpenTo } from '../economy/availability'
import { periodStart } from '../economy/calendar'
import type { Platform } from '../platform'
import type { World } from '../state'
import { pairKey, type Team } from './state'
import { countedRatings } from './trust'

/**
 * Pays ZEL for good conduct in the arena through the platform's earning service. A finished set of
 * ratings is priced by forRatings, which only asks for an offer, and paid by rated, which uses
 * that same check before it rewards. The weekly reward comes from keepTime, which goes through the
 * ratings since the start of the week at intervals. arenaZelThisWeek reads the results back from
 * the wallet and also counts the squad reward, which is granted elsewhere.
 */
const ARENA_RULES: readonly (EarnRuleCode | null)[] = [
  'arena_rating_completed',
  'arena_good_teammate_weekly',
  'arena_squad_formed',
]
const LOOK_AGAIN_MS = 60_000

/** Null where there is nothing to earn. */
export function arenaZelThisWeek(world: World, userId: Snowflake): number | null {
  const account = world.accounts.get(userId)
  if (!account || !isOpenTo(world, account)) return null
  const monday = periodStart('WEEK', world.now())
  return world.economy
    .purseOf(userId)
    .wallet.entries.filter(
      ({ ruleCode, createdAt }) => ARENA_RULES.includes(ruleCode) && Date.parse(createdAt) >= monday,
    )
    .reduce((sum, { amount }) => sum + amount, 0)
}

export class ArenaRewards {
  private lookedAt = 0

  constructor(private readonly platform: Platform) {}

  /** For rating all one's teammates, if one has really talked with them. */
  forRatings(team: Team, userId: Snowflake): number {
    // Guests are never rated, so they neither block the reward nor count towards it.
    const mates = team.members.filter((member) => !member.guest && member.userId !== userId)
    const { minOverlapSeconds } = this.platform.world.staff.setting('arena')
    // A pair without an entry in together counts as zero. The setting is in seconds and together
    // in milliseconds, so 600 becomes 600000 before the comparison.
    const hasTalked = mates.every(
      (mate) => (team.together.get(pairKey(userId, mate.userId)) ?? 0) >= minOverlapSeconds * SECOND_MS,
    )
    const about = { about: team.id }
    // The length has to be checked because every is true for an empty list, and somebody without
    // teammates would otherwise get an offer.
    return mates.length && hasTalked ? this.platform.economy.earning.offer(userId, 'arena_rating_completed', about) : 0
  }

  rated(team: Team, userId: Snowflake) {
    const { arena } = this.platform.world
    const isComplete = team.members.every(
      (mate) => mate.guest || mate.userId === userId || arena.ratingOf(team.id, userId, mate.userId),
    )
    if (!isComplete || !this.forRatings(team, userId)) return
    this.platform.economy.earning.reward(userId, 'arena_rating_completed', { about: team.id })
  }

  /** Checks now and then whom enough teammates liked this week. */
  keepTime() {
    const now = this.platform.now()
    // The absolute difference lets the look go on after the clock has been set back by a minute or
    // more; a plain difference would stay negative and block it until the old time was reached
    // again.
    if (Math.abs(now - this.lookedAt) < LOOK_AGAIN_MS) return
    this.lookedAt = now
    const { world, economy } = this.platform
    const monday = periodStart('WEEK', now)
    const { ratings: needed = 0, sessions = 0, yesPercent = 0 } = world.economy.rules.arena_good_teammate_weekly.config
    const rated = new Set(world.arena.ratings.filter(({ at }) => at >= monday).map(({ userId }) => userId))
    for (const userId of rated) {
      const counted = countedRatings(world, userId).filter(({ at }) => at >= monday)
      const liked = counted.filter(({ rematch }) => rematch)
      // Multiplying instead of dividing avoids fractions: with 80 percent asked for, 4 of 5 gives
      // 400 >= 400 and passes.
      const isGood = counted.length >= needed && liked.length * 100 >= counted.length * yesPercent
      if (!isGood || new Set(counted.map(({ teamId }) => teamId)).size < sessions) continue
      economy.earning.reward(userId, 'arena_good_teammate_weekly')
    }
  }
}
