import type { Snowflake } from '@kelva/contract/records'

export const byId = <Item extends { id: Snowflake }>(items: readonly Item[]): ReadonlyMap<Snowflake, Item> =>
  new Map(items.map((item) => [item.id, item]))
