import { foldForSearch } from '@kelva/shared/folding'
import { type PalettePrefix, parsePaletteQuery } from '@kelva/ui'
import { scoreFolded } from './fuzzyScore'

export type PaletteGroup = 'channels' | 'communities' | 'messages' | 'people' | 'settings' | 'commands'

/** The entries of the palette; their look is computed only for the few that are shown. */
export interface PaletteEntry {
  id: string
  group: PaletteGroup
  title: string
  subtitle?: string
}

const GROUPS: Record<PalettePrefix, readonly PaletteGroup[]> = {
  '#': ['channels'],
  '@': ['people', 'messages'],
  '*': ['communities'],
  '>': ['commands', 'settings'],
}
const MAX_RESULTS = 40
const SUBTITLE_WEIGHT = 0.6

// Folding costs far more than comparing, and an account can have fifty thousand channels.
const foldedTitles = new WeakMap<PaletteEntry, string>()
/** All channels of a community have the same subtitle, and come one after the other. */
let lastSubtitle = { text: '', folded: '' }

function foldedTitle(entry: PaletteEntry): string {
  let title = foldedTitles.get(entry)
  if (title === undefined) {
    title = foldForSearch(entry.title)
    foldedTitles.set(entry, title)
  }
  return title
}

function foldedSubtitle({ subtitle: text = '' }: PaletteEntry): string {
  if (text !== lastSubtitle.text) lastSubtitle = { text, folded: foldForSearch(text) }
  return lastSubtitle.folded
}

/**
 * The best answers to a query, best first; equally good ones stay in their order. The entries come in lists, so that one
 * of them can change without the others being gathered again.
 */
export function rankEntries<Entry extends PaletteEntry>(lists: readonly (readonly Entry[])[], query: string): Entry[] {
  const { prefix, text } = parsePaletteQuery(query)
  const groups = prefix && GROUPS[prefix]
  const wanted = foldForSearch(text).trim()
  const best: { entry: Entry; score: number }[] = []
  for (const list of lists) {
    for (const entry of list) {
      if (groups && !groups.includes(entry.group)) continue
      const score = wanted === '' ? 1 : scoreEntry(wanted, entry)
      const isFull = best.length === MAX_RESULTS
      if (score === 0 || (isFull && score <= best.at(-1)!.score)) continue
      let place = best.length
      while (place > 0 && best[place - 1]!.score < score) place--
      best.splice(place, 0, { entry, score })
      if (isFull) best.pop()
    }
  }
  return best.map(({ entry }) => entry)
}

function scoreEntry(query: string, entry: PaletteEntry): number {
  const subtitle = foldedSubtitle(entry)
  const score = scoreFolded(query, foldedTitle(entry))
  return subtitle === '' ? score : Math.max(score, SUBTITLE_WEIGHT * scoreFolded(query, subtitle))
}
