/**
 * People write and edit names, the server stores identifiers. A mention map contains the markup for each name that was
 * picked; names that were only typed stay text.
 */
import type { Snowflake } from '@kelva/contract/records'

/** From what the text area shows, such as "@Ece", to its markup. */
export type MentionMap = Readonly<Record<string, string>>

export interface MentionNames {
  user: (id: Snowflake) => string | undefined
  role: (id: Snowflake) => string | undefined
  channel: (id: Snowflake) => string | undefined
}

const CODE = /```[\s\S]*?```|`[^`\n]*`/g
const MENTION = /<(@[!&]?|#)(\d{1,20})>/g
/** Formatting around a name does not make it another word. */
const MARKS = '[*_~|]*'
const BEFORE = `(?<=(?:^|[\\s([{"'“‘>])${MARKS})`
const AFTER = `(?=${MARKS}(?:$|[\\s.,!?;:)\\]}"'”’<]))`

const escapePattern = (text: string) => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

/** Changes a text outside of its code. */
function replaceOutsideCode(text: string, change: (piece: string) => string): string {
  let result = ''
  let end = 0
  for (const { 0: code, index } of text.matchAll(CODE)) {
    result += change(text.slice(end, index)) + code
    end = index + code.length
  }
  return result + change(text.slice(end))
}

/** Drops the entries whose name is no longer in the text. */
export function pruneMentionMap(text: string, map: MentionMap): MentionMap {
  const kept = Object.entries(map).filter(([name]) => text.includes(name))
  return kept.length === Object.keys(map).length ? map : Object.fromEntries(kept)
}

/** Replaces the names by their markup. Where several names fit, the longest wins. */
export function applyMentionMap(text: string, map: MentionMap): string {
  const names = Object.keys(map)
    .filter((name) => text.includes(name))
    .sort((a, b) => b.length - a.length)
  if (names.length === 0) return text
  // Looking at the first character before looking back keeps long rows of marks cheap.
  const pattern = new RegExp(`(?=[@#:])${BEFORE}(?:${names.map(escapePattern).join('|')})${AFTER}`, 'g')
  return replaceOutsideCode(text, (piece) => piece.replace(pattern, (name) => map[name]!))
}

/**
 * Turns stored text into what its author edits. A mention that would not come back the same when the text is saved stays
 * as markup, so that opening and saving a message never changes whom it mentions.
 */
export function contentToDraft(content: string, names: MentionNames): { text: string; map: MentionMap } {
  const stored = replaceOutsideCode(content, (piece) => piece.replaceAll('<@!', '<@'))
  const comesBack = ({ text, map }: { text: string; map: MentionMap }) => applyMentionMap(text, map) === stored

  const whole = draftWith(stored, names, () => true)
  if (comesBack(whole)) return whole
  const shown = new Set<number>()
  const mentions = [...stored.matchAll(MENTION)].length
  for (let index = 0; index < mentions; index++) {
    shown.add(index)
    if (!comesBack(draftWith(stored, names, (position) => shown.has(position)))) shown.delete(index)
  }
  return draftWith(stored, names, (position) => shown.has(position))
}

function draftWith(content: string, names: MentionNames, isShown: (position: number) => boolean) {
  const map: Record<string, string> = {}
  let position = -1
  const text = replaceOutsideCode(content, (piece) =>
    piece.replace(MENTION, (markup, kind: string, id: Snowflake) => {
      position += 1
      const name = kind === '#' ? names.channel(id) : kind === '@&' ? names.role(id) : names.user(id)
      if (!name || !isShown(position)) return markup
      const display = `${kind[0]}${name}`
      // Two targets of one name would become one.
      if (Object.hasOwn(map, display) && map[display] !== markup) return markup
      map[display] = markup
      return display
    }),
  )
  return { text, map }
}
