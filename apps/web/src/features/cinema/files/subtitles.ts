/** Subtitle files as people find them: SubRip and WebVTT, read by the same rules. */

export interface SubtitleCue {
  startMs: number
  endMs: number
  /** One line or more. */
  text: string
}

const TIME = /^(?:(\d+):)?(\d{1,2}):(\d{1,2})(?:[.,](\d{1,3}))?$/
/** Formatting and voice tags, and codes that override a style. Unclosed ones must not be read to the end each time. */
const MARKUP = /<[^<>]*>|\{\\[^{}]*\}/g
/** More overlapping cues are too rare to search for them four times a second. */
const OVERLAPS = 4

/** In ms, or null when the text is no time. */
export function parseCueTime(text: string): number | null {
  const parts = TIME.exec(text.trim())
  if (!parts) return null
  const [, hours = '0', minutes, seconds, fraction = ''] = parts
  return ((Number(hours) * 60 + Number(minutes)) * 60 + Number(seconds)) * 1000 + Number(fraction.padEnd(3, '0'))
}

export function cleanCueText(line: string): string {
  return line.replace(MARKUP, '').trim()
}

/** The cues of a file, ordered by their beginning. Everything else is skipped. */
export function parseSubtitles(file: string): SubtitleCue[] {
  return file
    .replace(/^\uFEFF/, '')
    .replace(/\r\n?/g, '\n')
    .split(/\n(?:[^\S\n]*\n)+/)
    .flatMap((block) => parseBlock(block.split('\n')) ?? [])
    .sort((a, b) => a.startMs - b.startMs)
}

function parseBlock(lines: string[]): SubtitleCue | null {
  const timing = lines.findIndex((line) => line.includes('-->'))
  const [start = '', rest = ''] = lines[timing]?.split('-->') ?? []
  const startMs = parseCueTime(start)
  // Settings of the cue may follow its end.
  const endMs = parseCueTime(rest.trim().split(/\s/)[0] ?? '')
  if (startMs === null || endMs === null || endMs <= startMs) return null
  const text = lines
    .slice(timing + 1)
    .map(cleanCueText)
    .filter(Boolean)
    .join('\n')
  return text ? { startMs, endMs, text } : null
}

/** The text to show at a place in the film. Of overlapping cues, the one that began last is shown. */
export function findCue(cues: readonly SubtitleCue[], positionMs: number, offsetMs = 0): SubtitleCue | null {
  const time = positionMs - offsetMs
  let begun = 0
  let end = cues.length
  while (begun < end) {
    const middle = (begun + end) >> 1
    if ((cues[middle] as SubtitleCue).startMs <= time) begun = middle + 1
    else end = middle
  }
  const candidates = cues.slice(Math.max(0, begun - OVERLAPS), begun)
  return candidates.findLast(({ endMs }) => endMs > time) ?? null
}
