import type { Snowflake } from '@kelva/contract/records'

/** What was opened last of a list. After the way back, the focus is where it was. */
export type Visited = { id: Snowflake; isOpen: boolean } | null

export const leaving = (visited: Visited): Visited => visited && { ...visited, isOpen: false }
