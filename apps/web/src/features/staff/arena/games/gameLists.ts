/** Lists that are edited as text, and the entries of a game that they describe. */
import { ARENA_LIMITS } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'

const { teamSizeMax } = ARENA_LIMITS

/** Every size once, in the order of the text. */
export function parseTeamSizes(text: string): number[] {
  const sizes = text
    .split(/[\s,]+/)
    .filter((piece) => /^\d+$/.test(piece))
    .map(Number)
    .filter((size) => size >= 2 && size <= teamSizeMax)
  return [...new Set(sizes)]
}

export const parseRanks = (text: string): string[] =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)

/** "Name | 2" allows two of a role in a team. */
export function parseRoles(text: string): { name: string; maxPerTeam: number | null }[] {
  return parseRanks(text).map((line) => {
    const [name = '', cap = ''] = line.split('|').map((part) => part.trim())
    const most = /^\d+$/.test(cap) ? Math.min(teamSizeMax, Number(cap)) : 0
    return { name, maxPerTeam: most >= 1 ? most : null }
  })
}

export const rolesToText = (roles: readonly { name: string; maxPerTeam: number | null }[]): string =>
  roles.map(({ name, maxPerTeam }) => (maxPerTeam === null ? name : `${name} | ${maxPerTeam}`)).join('\n')

interface Entry {
  id: Snowflake
  name: string
}

/**
 * Gives the names the identifiers of existing entries, because players' ranks refer to them. The same name is the same
 * entry, even in another line; a new name in the line of a missing one counts as its new name.
 */
export function matchExistingIds(
  names: readonly string[],
  existing: readonly Entry[],
): { id?: Snowflake; name: string }[] {
  const used = new Set<Snowflake>()
  const isFree = (entry: Entry | undefined): entry is Entry => entry !== undefined && !used.has(entry.id)
  return names.map((name, index) => {
    const inPlace = existing[index]
    const match =
      existing.find((entry) => entry.name === name && isFree(entry)) ??
      (isFree(inPlace) && !names.includes(inPlace.name) ? inPlace : undefined)
    if (!match) return { name }
    used.add(match.id)
    return { id: match.id, name }
  })
}
