/*
 * Ranks emoji against a typed query in English or Turkish. The query is folded, each distinct
 * emoji gets a score, and those above zero come back best first, cut to the limit. The folded
 * words of an emoji are worked out on its first search and then kept by item object, so later
 * searches only compare strings. Query and emoji text must go through the same folding and the
 * same change of dashes and underscores to spaces, or they would not match.
 */
import { foldForSearch } from '@kelva/shared/folding'
import type { EmojiCategory, EmojiItem } from './emojiItems'
import { turkishWordsOf } from './turkishWords'

const DEFAULT_LIMIT = 120

interface MatchIndex {
  name: string
  nameWords: readonly string[]
  /** The Turkish word that people use most for it. */
  primary: string
  words: readonly string[]
}

/**
 * Keyed by the item object, so an entry can go when its item is no longer held elsewhere. An item
 * changed in place would keep its old words.
 */
const indexes = new WeakMap<EmojiItem, MatchIndex>()

const withSpaces = (text: string) => text.replace(/[_-]+/g, ' ')
const wordsOf = (text: string) => withSpaces(text).split(/\s+/).filter(Boolean)

function indexOf(emoji: EmojiItem): MatchIndex {
  let index = indexes.get(emoji)
  if (!index) {
    const name = withSpaces(foldForSearch(emoji.name))
    const turkish = emoji.native ? wordsOf(foldForSearch(turkishWordsOf(emoji.native))) : []
    index = {
      name,
      nameWords: wordsOf(name),
      primary: turkish[0] ?? '',
      words: [...emoji.keywords.flatMap((keyword) => wordsOf(foldForSearch(keyword))), ...turkish],
    }
    indexes.set(emoji, index)
  }
  return index
}

/** How well an emoji fits: an exact name best, then the first Turkish word, then other words. 0 leaves it out. */
function scoreOf({ name, nameWords, primary, words }: MatchIndex, query: string): number {
  // The first test that holds decides, so the tests must stay in falling order of score. For an
  // emoji named "red heart", the query "red" gives 80, while "heart" fails the name tests and
  // gives 65 through nameWords, unless its first Turkish word matches.
  if (name === query) return 100
  if (name.startsWith(query)) return 80
  if (primary === query) return 75
  if (primary.startsWith(query)) return 68
  if (nameWords.some((word) => word.startsWith(query))) return 65
  if (words.includes(query)) return 60
  if (words.some((word) => word.startsWith(query))) return 50
  if (name.includes(query)) return 30
  return words.some((word) => word.includes(query)) ? 20 : 0
}

/** The emoji that fit the query in English or Turkish, best first. */
export function searchEmoji(
  categories: readonly EmojiCategory[],
  query: string,
  limit: number = DEFAULT_LIMIT,
): EmojiItem[] {
  // Colons at either end go first, then inner dashes and underscores become spaces: ":red_heart:"
  // is searched as "red heart". A query of colons or blanks alone ends up empty and finds nothing;
  // without the check below, startsWith('') would match every name.
  const wanted = withSpaces(foldForSearch(query.trim().replace(/^:+|:+$/g, ''))).trim()
  if (!wanted) return []
  const seen = new Set<string>()
  const found: { emoji: EmojiItem; score: number }[] = []
  for (const { emojis } of categories) {
    for (const emoji of emojis) {
      // An emoji listed in several categories is scored once, at its first place.
      if (seen.has(emoji.id)) continue
      seen.add(emoji.id)
      const score = scoreOf(indexOf(emoji), wanted)
      if (score > 0) found.push({ emoji, score })
    }
  }
  // The sort is stable, so emoji with equal scores stay in the order of the categories. The limit
  // is applied after it, or a better match from a late category could be lost.
  return found
    .sort((a, b) => b.score - a.score)
    .slice(0, limit)
    .map(({ emoji }) => emoji)
}
