/**
 * Characters that turn the writing direction without being seen. With one of them a link reads `google.com` and opens
 * another host, and an EXE looks like a picture. Arabic and Hebrew letters need none of them.
 */
const TURNING = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u

/** A name, a file's name or an address as it may be shown: nothing in it turns it or what stands around it. */
export const withoutTurns = (text: string): string => text.replace(TURNING, '')

/** A value within a sentence: a name in Arabic or Hebrew leaves the words and numbers around it where they are. */
export const inSentence = (value: string): string => (RIGHT_TO_LEFT.test(value) ? `\u2068${value}\u2069` : value)

/** Names and facts on one line, without those that are missing. */
export const joinFacts = (...facts: (string | null | undefined | false)[]): string =>
  facts
    .filter((fact) => !!fact)
    .map((fact) => inSentence(String(fact)))
    .join(' · ')
