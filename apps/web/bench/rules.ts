/** Measures whether a rule with a thousand keywords is slower than one with a single keyword. */

import { buildKeywordMatcher, foldText } from '@kelva/contract/automodMatcher'
import { LIMITS } from '@kelva/contract/limits'
import { AUTOMOD_LIMITS } from '@kelva/contract/moderation'

const RUNS = 200
const WILDCARDS = [(word: string) => word, (word: string) => `${word}*`, (word: string) => `*${word}*`]

const TEXT = foldText('Bu mesajda yasak 7 kelim ve yasak 77 söz geçer, ama hiçbiri tam değil. '.repeat(100)).slice(
  0,
  LIMITS.messageLength,
)

/** The median time in ms for searching this many keywords in the longest possible message. */
function searchTime(count: number): number {
  const keywords = Array.from({ length: count }, (_, index) => WILDCARDS[index % 3]!(`yasak ${index} kelime`))
  const { match } = buildKeywordMatcher(keywords)
  match(TEXT)
  const times = Array.from({ length: RUNS }, () => {
    const start = performance.now()
    match(TEXT)
    return performance.now() - start
  })
  return times.sort((a, b) => a - b)[RUNS / 2]!
}

const one = searchTime(1)
const all = searchTime(AUTOMOD_LIMITS.keywords)
console.log(
  `The longest message is searched for 1,000 keywords in ${all.toFixed(2)} ms, ${(all / one).toFixed(1)} times as long as for one.`,
)
