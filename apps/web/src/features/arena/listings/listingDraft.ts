import type { ArenaGame, ArenaLanguage, ArenaMode } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import type { NewListing } from '../api'

const DEFAULT_TEAM_SIZE = 5
const DEFAULT_REGION = 'TR'

/** The choices that depend on the game, and are reset with another one. */
interface GameChoice {
  gameId: Snowflake
  mode: ArenaMode
  region: string
  teamSize: number
  /** Values of `rankIndex`; null has no bound. */
  rankMin: number | null
  rankMax: number | null
  roleIds: Snowflake[]
}

export interface ListingDraft extends GameChoice {
  language: ArenaLanguage
  micRequired: boolean
  description: string
  autoAccept: boolean
  communityId: Snowflake | null
}

/** `region` is where the player is at home in this game. */
export function gameChoice(game: ArenaGame, region?: string): GameChoice {
  return {
    gameId: game.id,
    mode: game.modes[0]?.code ?? 'NORMAL',
    region: region && game.regions.includes(region) ? region : (game.regions[0] ?? DEFAULT_REGION),
    teamSize: game.teamSizes.length > 0 ? Math.max(...game.teamSizes) : DEFAULT_TEAM_SIZE,
    rankMin: null,
    rankMax: null,
    roleIds: [],
  }
}

export const newListingDraft = (game: ArenaGame, region?: string): ListingDraft => ({
  ...gameChoice(game, region),
  language: 'any',
  micRequired: false,
  description: '',
  autoAccept: false,
  communityId: null,
})

export const listingFromDraft = (
  { teamSize, roleIds, description, ...rest }: ListingDraft,
  hasMic: boolean,
): NewListing => ({
  ...rest,
  slotsTotal: teamSize,
  neededRoleIds: roleIds,
  description: description.trim(),
  hasMic,
})
