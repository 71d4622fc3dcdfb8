/** What matching knows of a person, and the sample people who fill up teams so that nobody waits in vain. */
import type { Snowflake } from '@kelva/contract/records'
import type { Account, World } from '../state'
import type { Player, Search } from './matching'
import { trustSummary } from './trust'

/** Differences in rank between sample people and the players that they join. */
const STEPS_AWAY = [1, -1, 0, 2, -1, 1, -2] as const

export const speaksTurkish = ({ user }: Account) => (user.locale ?? 'tr') === 'tr'

export const rankIndexOf = ({ arena }: World, userId: Snowflake, gameId: Snowflake): number | null => {
  const rankId = arena.profileOf(userId, gameId)?.rankId
  return arena.games.get(gameId)?.ranks.find((rank) => rank.id === rankId)?.rankIndex ?? null
}

export function trustOf(world: World, userId: Snowflake): number | null {
  const sample = world.arena.samplePlayers.get(userId)
  return sample ? sample.trust : trustSummary(world, userId).score
}

export function playerOf(world: World, userId: Snowflake, gameId: Snowflake, hasMic: boolean): Player {
  const account = world.accounts.get(userId)
  return {
    userId,
    rankIndex: rankIndexOf(world, userId, gameId),
    roleIds: world.arena.profileOf(userId, gameId)?.roleIds ?? [],
    trust: trustOf(world, userId),
    hasMic,
    speaksTurkish: !account || speaksTurkish(account),
  }
}

/** People who are in no team, wait for none and look for nobody. */
export const isFree = ({ arena }: World, userId: Snowflake): boolean =>
  !arena.teamOf(userId) && !arena.ticketOf(userId) && !arena.proposalOf(userId) && !arena.listingOf(userId)

/** Sample people who would join this search, each about as good as the player. */
export function companyFor(world: World, seed: Search): Search[] {
  const { arena } = world
  const ranks = arena.games.get(seed.gameId)?.ranks.length ?? 0
  const own = seed.players[0]?.rankIndex ?? null
  const free = [...arena.samplePlayers.values()].filter(({ userId }) => isFree(world, userId))
  return free.map(({ userId, trust, hasMic }, index) => {
    const near = own === null ? null : Math.min(ranks, Math.max(1, own + (STEPS_AWAY[index % STEPS_AWAY.length] ?? 0)))
    const player = { ...playerOf(world, userId, seed.gameId, hasMic), rankIndex: near, trust }
    const wishes = { micRequired: false, minTrust: null, turkishOnly: false, waitedMs: 0 }
    return { ...seed, ...wishes, ticketId: null, players: [player] }
  })
}
