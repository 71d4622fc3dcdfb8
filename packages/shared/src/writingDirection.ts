/**
 * Invisible characters that change the writing direction. With one of them a link reads `google.com` and opens another
 * host, or an EXE looks like a picture. Arabic and Hebrew text needs none of them.
 */
const TURNING = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u

/** Removes them from a name or an address, so that it cannot reverse itself or the text around it. */
export const withoutTurns = (text: string): string => text.replace(TURNING, '')

/** Isolates a value within a sentence, so that an Arabic or Hebrew name does not reorder the text around it. */
export const inSentence = (value: string): string => (RIGHT_TO_LEFT.test(value) ? `\u2068${value}\u2069` : value)

/** Names and facts on one line, without those that are missing. */
export const joinFacts = (...facts: (string | null | undefined | false)[]): string =>
  facts
    .filter((fact) => !!fact)
    .map((fact) => inSentence(String(fact)))
    .join(' · ')
