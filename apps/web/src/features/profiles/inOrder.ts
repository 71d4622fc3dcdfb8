import type { Snowflake } from '@kelva/contract/records'

/** The items in the given order of ids; items that are missing in it come last. */
export function inOrder<Item extends { id: Snowflake }>(items: readonly Item[], order: readonly Snowflake[]): Item[] {
  const place = new Map(order.map((id, index) => [id, index]))
  const placeOf = ({ id }: Item) => place.get(id) ?? order.length
  return [...items].sort((a, b) => placeOf(a) - placeOf(b))
}
