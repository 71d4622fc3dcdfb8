/*
 * Keeps a sample poll's options in React state and works out each new list from the current one,
 * changing a count where the viewer's choice changed.
 */
import type { PollOption } from '@kelva/ui'
import { useState } from 'react'

/** The options after the viewer's votes have become exactly `ids`. */
export function withVotes(options: readonly PollOption[], ids: readonly string[]): PollOption[] {
  return options.map((option) => {
    const mine = ids.includes(option.id)
    // An absent `mine` counts as false. An unchanged option keeps its object and its count, so
    // repeating a vote adds nothing.
    if (mine === Boolean(option.mine)) return option
    return { ...option, mine, votes: (option.votes ?? 0) + (mine ? 1 : -1) }
  })
}

export function usePollVotes(initial: readonly PollOption[]) {
  const [options, setOptions] = useState(initial)
  return { options, vote: (ids: readonly string[]) => setOptions((current) => withVotes(current, ids)) }
}
