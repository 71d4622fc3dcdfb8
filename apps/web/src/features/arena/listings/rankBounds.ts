import type { ArenaGame, ArenaListing } from '@kelva/contract/arena'

const LOWEST_RANK = 1

/** The ranks between which a listing looks for players, or null for any rank. An open end is the game's first or last. */
export function rankBounds(
  { rankMin, rankMax }: Pick<ArenaListing, 'rankMin' | 'rankMax'>,
  game: Pick<ArenaGame, 'ranks'> | undefined,
): [lowest: number, highest: number | null] | null {
  if (rankMin === null && rankMax === null) return null
  return [rankMin ?? LOWEST_RANK, rankMax ?? game?.ranks.at(-1)?.rankIndex ?? null]
}
