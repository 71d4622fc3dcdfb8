import { foldForSearch, isWordStart } from '@kelva/shared/folding'

const WHITE_SPACE = /\s+/g

/** How well a text answers a query: 0 for not at all, 1000 for the same text. */
export function fuzzyScore(query: string, text: string): number {
  return scoreFolded(foldForSearch(query).trim(), foldForSearch(text))
}

/** The same for a query and a text that are folded already. */
export function scoreFolded(query: string, text: string): number {
  if (query === '') return 1
  if (text === '') return 0
  if (text === query) return 1000
  const first = text.indexOf(query)
  if (first === 0) return 900 - Math.min(100, text.length - query.length)
  if (first > 0) {
    for (let at = first; at >= 0; at = text.indexOf(query, at + 1)) {
      if (isWordStart(text, at)) return 750 - Math.min(100, at)
    }
    return 600 - Math.min(100, first)
  }
  return scoreScattered(query.replace(WHITE_SPACE, ''), text)
}

/** The letters of the query one after the other, with others between them. */
function scoreScattered(letters: string, text: string): number {
  let score = 0
  let cursor = 0
  let run = 0
  for (let index = 0; index < letters.length; index++) {
    const at = text.indexOf(letters.charAt(index), cursor)
    if (at < 0) return 0
    run = at === cursor && cursor > 0 ? run + 1 : 0
    score += 10 + 15 * run + (isWordStart(text, at) ? 20 : 0) - Math.min(8, at - cursor)
    cursor = at + 1
  }
  return Math.min(500, Math.max(1, score))
}
