import { withoutTurns } from '@kelva/shared/writingDirection'
import { API_BASE_URL } from '../host/config'

const HOLDS_TURNS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]|\\u(?:061c|200[ef]|202[a-e]|206[6-9])/i
/** Long texts keep every character: they are shown in their own paragraphs, and edited unchanged. */
const PROSE = new Set(['content', 'description', 'longDescription', 'rules', 'welcomeText', 'bio'])

const FILE_FIELD = /^(url|srcSet|authorAvatar|(avatar|banner|cover|icon|image|logo)Url)$/
/** The beginning of an address without a host, which may stand in a list of several. */
const HOSTLESS = /(^|, )(?=\/[^/])/g

/**
 * Reads what the platform sends. Here, once for every place that shows them, the names of people, communities, files and
 * whatever else one may call something lose the characters that turn the writing direction, and files get a whole address.
 */
export function readJson(text: string) {
  // Hardly any answer holds one, and looking at every value costs more than the reading.
  const answer = HOLDS_TURNS.test(text)
    ? JSON.parse(text, (key, value) => (typeof value === 'string' && !PROSE.has(key) ? withoutTurns(value) : value))
    : JSON.parse(text)
  if (text.includes('"/')) completeAddresses(answer)
  return answer
}

/** What is announced to a segment of the users leads to a page. */
const isPage = (record: object, key: string) => key === 'url' && 'segment' in record

/** Addresses without a host belong to the platform, not to the page, which an app may serve itself. */
function completeAddresses(record: Record<string, unknown> | null, areFiles = false): void {
  for (const key in record) {
    const value = record[key]
    if (typeof value === 'string') {
      const isFile = areFiles || (FILE_FIELD.test(key) && !isPage(record, key))
      if (isFile) record[key] = value.replace(HOSTLESS, `$1${API_BASE_URL}`)
    }
    // A notification leads to a page.
    else if (typeof value === 'object' && key !== 'extra') {
      completeAddresses(value as Record<string, unknown>, key === 'variants')
    }
  }
}
