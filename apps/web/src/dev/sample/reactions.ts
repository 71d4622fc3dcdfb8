/*
 * Builds sample reactions and changes them without touching the list passed in. The two pure
 * functions hold the rules, and the hook applies them to React state through updater functions, so
 * several presses in a row each start from the latest list.
 */
import type { ReactionItem } from '@kelva/ui'
import { useState } from 'react'

export interface SampleReaction extends ReactionItem {
  emoji: string
  count: number
  mine: boolean
}

export const sampleReaction = (
  emoji: string,
  count: number,
  mine = false,
  users?: readonly string[],
): SampleReaction => ({ key: emoji, emoji, count, mine, users })

/** A reaction on a sample screen, which tells nobody's name. */
export const screenReaction = (emoji: string, count: number, mine = false): SampleReaction => ({
  key: emoji,
  emoji,
  count,
  mine,
})

export function toggleSampleReaction(list: readonly SampleReaction[], key: string): SampleReaction[] {
  // The filter has to follow the map: a reaction with count 1 that is the viewer's own drops to 0
  // and then leaves the list. Setting `isNew` to undefined clears the mark that adding put there.
  return list
    .map((item) =>
      item.key === key
        ? { ...item, mine: !item.mine, count: item.count + (item.mine ? -1 : 1), isNew: undefined }
        : item,
    )
    .filter((item) => item.count > 0)
}

/** What picking an emoji does: it never takes back a reaction. */
export function addSampleReaction(list: readonly SampleReaction[], key: string): readonly SampleReaction[] {
  const present = list.find((item) => item.key === key)
  // Returning the same list lets React see that the state has not changed.
  if (present?.mine) return list
  // Here `mine` is false, so the toggle can only add: 8 becomes 9.
  if (present) return toggleSampleReaction(list, key)
  return [...list, { key, emoji: key, count: 1, mine: true, isNew: true }]
}

export function useSampleReactions(initial: readonly SampleReaction[]) {
  const [items, setItems] = useState(initial)
  return {
    items,
    toggle: (key: string) => setItems((list) => toggleSampleReaction(list, key)),
    add: (key: string) => setItems((list) => addSampleReaction(list, key)),
  }
}
