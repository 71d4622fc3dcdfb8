/** The order of a community's roles, and what dragging one of them changes in it. */
import type { Snowflake } from '@kelva/contract/records'

/** Highest first. */
export type RoleOrder = readonly Snowflake[]

/** Described by a neighbour, so that it means the same in an order that others have changed meanwhile. */
export interface RoleMove {
  id: Snowflake
  /** The role that it goes directly above; null for the lowest place. */
  above: Snowflake | null
}

/**
 * The move that dropping one role on another asks for. No role rises above the first one that the user may move: it
 * stops there, or is `refused` if it was there already.
 */
export function dropRole(
  order: RoleOrder,
  firstMovable: number,
  id: Snowflake,
  overId: Snowflake,
): RoleMove | 'refused' | null {
  const from = order.indexOf(id)
  const over = order.indexOf(overId)
  if (from < 0 || over < 0 || from === over) return null
  const to = Math.max(over, firstMovable)
  if (from === to) return 'refused'
  return { id, above: order.filter((other) => other !== id)[to] ?? null }
}

/** The order after the moves, as far as their roles are still there. */
export function moveRoles(order: RoleOrder, moves: readonly RoleMove[]): RoleOrder {
  return moves.reduce((current, { id, above }) => {
    const others = current.filter((other) => other !== id)
    const place = above === null ? others.length : others.indexOf(above)
    return place < 0 || others.length === current.length ? current : others.toSpliced(place, 0, id)
  }, order)
}
