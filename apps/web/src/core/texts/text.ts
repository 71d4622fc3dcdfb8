import type { User } from '@kelva/contract/records'
import { foldForMatch } from '@kelva/shared/folding'

/** Start and end of a word in a text. */
export type TermRange = [start: number, end: number]

const WORD = /[\p{L}\p{N}_]+/gu

/** The places of the terms in a text, as whole words. The terms are expected in their folded form. */
export function findTermRanges(text: string, terms: readonly string[]): TermRange[] {
  if (terms.length === 0 || text === '') return []
  const wanted = new Set(terms)
  const ranges: TermRange[] = []
  for (const { 0: word, index } of foldForMatch(text).matchAll(WORD)) {
    if (wanted.has(word)) ranges.push([index, index + word.length])
  }
  return ranges
}

/** Whether a person's shown name or user name contains what was typed. */
export function matchesPersonQuery(user: Pick<User, 'displayName' | 'username'>, query: string): boolean {
  const wanted = foldForMatch(query.trim().replace(/^@/, ''))
  return foldForMatch(user.displayName).includes(wanted) || foldForMatch(user.username).includes(wanted)
}
