import type { SyntheticEvent } from 'react'

/**
 * Whether an event happened inside the element that handles it. React events also arrive from layers that were opened
 * from within the element but are rendered elsewhere in the page.
 */
export const isOwnEvent = (event: SyntheticEvent): boolean => event.currentTarget.contains(event.target as Node | null)
