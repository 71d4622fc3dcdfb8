/** The text before the caret that asks for suggestions. */
export interface AutocompleteTrigger {
  kind: '/' | '@' | '#' | ':'
  /** The text typed after the character. */
  query: string
  /** The place of the character. */
  start: number
  /** The caret. */
  end: number
}

const MAX_QUERY_LENGTH = 32
const COMMAND = /^\/[\p{L}\p{N}_]*$/u
const OPENING = /[\s([{"'“‘>]/
const QUERIES = {
  '@': /^[\p{L}\p{N}_.-]*$/u,
  '#': /^[\p{L}\p{N}_-]*$/u,
  // A single letter after a colon is more often the end of a smiley.
  ':': /^[\p{L}\p{N}_+-]{2,}$/u,
}

export function findAutocompleteTrigger(text: string, caret: number): AutocompleteTrigger | null {
  const before = text.slice(0, caret)
  if (COMMAND.test(before)) return { kind: '/', query: before.slice(1), start: 0, end: caret }

  for (let start = caret - 1; start >= 0 && start >= caret - 1 - MAX_QUERY_LENGTH; start--) {
    const character = text.charAt(start)
    if (/\s/.test(character)) return null
    if (character !== '@' && character !== '#' && character !== ':') continue
    if (start > 0 && !OPENING.test(text.charAt(start - 1))) return null
    const query = text.slice(start + 1, caret)
    return QUERIES[character].test(query) ? { kind: character, query, start, end: caret } : null
  }
  return null
}

/** Writes a suggestion in the place of what was typed, with a space behind it. */
export function insertCompletion(
  text: string,
  { start, end }: Pick<AutocompleteTrigger, 'start' | 'end'>,
  insert: string,
): { text: string; caret: number } {
  const after = text.slice(end)
  const completed = `${text.slice(0, start)}${insert} `
  return { text: completed + (after.startsWith(' ') ? after.slice(1) : after), caret: completed.length }
}
