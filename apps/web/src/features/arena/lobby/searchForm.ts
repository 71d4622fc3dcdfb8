import type { ArenaGame, ArenaGameProfile, ArenaMode } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'

const FULL_TEAM = 5
const DEFAULT_REGION = 'TR'
/** The first range of a search. */
const RANK_REACH = 2

/** The user's settings for a search of one game. */
export interface SearchForm {
  mode: ArenaMode
  rankId: Snowflake | null
  roleIds: Snowflake[]
  region: string
  teamSize: number
  mic: boolean
  trust: boolean
  turkish: boolean
}

const firstRegion = (game: ArenaGame) => game.regions[0] ?? DEFAULT_REGION
const largestTeam = (game: ArenaGame) => (game.teamSizes.length > 0 ? Math.max(...game.teamSizes) : FULL_TEAM)

export function newSearchForm(game: ArenaGame, profile: ArenaGameProfile | undefined): SearchForm {
  return {
    mode: game.modes[0]?.code ?? 'NORMAL',
    rankId: profile?.rankId ?? null,
    roleIds: profile?.roleIds ?? [],
    region: profile && game.regions.includes(profile.region) ? profile.region : firstRegion(game),
    teamSize: largestTeam(game),
    mic: false,
    trust: false,
    turkish: false,
  }
}

export const isRankRequired = ({ modes, ranks }: ArenaGame, { mode }: SearchForm): boolean =>
  ranks.length > 0 && modes.some(({ code, rankRequired }) => code === mode && rankRequired)

/** The chosen size, or the largest when the game no longer has it. */
export const teamSizeOf = (game: ArenaGame, { teamSize }: SearchForm): number =>
  game.teamSizes.includes(teamSize) ? teamSize : largestTeam(game)

/** What the search says of the user, and not of the team. */
export const profileIn = ({ id }: ArenaGame, { rankId, roleIds, region }: SearchForm): ArenaGameProfile => ({
  gameId: id,
  rankId,
  roleIds,
  region,
})

/** Whether the search says something of the user that their profile does not. */
export function differsFromProfile(form: SearchForm, game: ArenaGame, profile: ArenaGameProfile | undefined): boolean {
  return (
    form.rankId !== (profile?.rankId ?? null) ||
    form.roleIds.join() !== (profile?.roleIds ?? []).join() ||
    form.region !== (profile?.region ?? firstRegion(game))
  )
}

/** The names of the ranks that a search with this one begins with, or null without a rank. */
export function matchRange({ ranks }: Pick<ArenaGame, 'ranks'>, rankId: Snowflake | null) {
  const ladder = [...ranks].sort((a, b) => a.rankIndex - b.rankIndex)
  const place = ladder.findIndex(({ id }) => id === rankId)
  if (place < 0) return null
  const at = (index: number) => ladder[Math.min(Math.max(index, 0), ladder.length - 1)]!.name
  return { from: at(place - RANK_REACH), to: at(place + RANK_REACH) }
}
