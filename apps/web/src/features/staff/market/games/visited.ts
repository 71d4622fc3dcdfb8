import type { Snowflake } from '@kelva/contract/records'

/** The last opened entry of a list. It gets the focus when the user comes back. */
export type Visited = { id: Snowflake; isOpen: boolean } | null

export const leaving = (visited: Visited): Visited => visited && { ...visited, isOpen: false }
