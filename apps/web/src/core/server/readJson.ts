import { withoutTurns } from '@kelva/shared/writingDirection'

const HOLDS_TURNS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]|\\u(?:061c|200[ef]|202[a-e]|206[6-9])/i
/** Long texts keep every character: they are shown in their own paragraphs, and edited unchanged. */
const PROSE = new Set(['content', 'description', 'longDescription', 'rules', 'welcomeText', 'bio'])

/**
 * Reads what the platform sends. Here, once for every place that shows them, the names of people, communities, files and
 * whatever else one may call something lose the characters that turn the writing direction.
 */
export function readJson(text: string) {
  // Hardly any answer holds one, and looking at every value costs more than the reading.
  if (!HOLDS_TURNS.test(text)) return JSON.parse(text)
  return JSON.parse(text, (key, value) => (typeof value === 'string' && !PROSE.has(key) ? withoutTurns(value) : value))
}
