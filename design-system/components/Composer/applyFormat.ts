export type FormatKind = 'bold' | 'italic' | 'underline' | 'strike' | 'quote' | 'code' | 'link' | 'list'

export interface FormattedText {
  text: string
  start: number
  end: number
}

const MARKS = { bold: '**', italic: '*', underline: '__', strike: '~~', code: '`' }
const LINE_PREFIXES = { quote: '> ', list: '- ' }
const LINK_START = 'https://'
const FENCE = '```'

/** Puts formatting marks around the selection, or takes them away again; returns the new text and selection. */
export function applyFormat(text: string, start: number, end: number, kind: FormatKind): FormattedText {
  const selected = text.slice(start, end)

  /** Replaces the stretch from `from` to the selection's end, and selects `length` characters of it. */
  function replace(from: number, replacement: string, offset: number, length: number): FormattedText {
    const selection = from + offset
    return { text: text.slice(0, from) + replacement + text.slice(end), start: selection, end: selection + length }
  }

  if (kind === 'quote' || kind === 'list') {
    const prefix = LINE_PREFIXES[kind]
    // A search that begins before the text would still find a line break at its very start.
    const lineStart = start === 0 ? 0 : text.lastIndexOf('\n', start - 1) + 1
    const lines = text.slice(lineStart, end).split('\n')
    const marked = lines.every((line) => line.startsWith(prefix))
    const block = lines.map((line) => (marked ? line.slice(prefix.length) : prefix + line)).join('\n')
    return replace(lineStart, block, 0, block.length)
  }
  if (kind === 'link') {
    const link = `[${selected}](${LINK_START})`
    return selected ? replace(start, link, selected.length + 3, LINK_START.length) : replace(start, link, 1, 0)
  }
  if (kind === 'code' && selected.includes('\n')) {
    return replace(start, `${FENCE}\n${selected}\n${FENCE}`, FENCE.length + 1, selected.length)
  }
  const mark = MARKS[kind]
  if (selected.length >= 2 * mark.length && selected.startsWith(mark) && selected.endsWith(mark)) {
    const inner = selected.slice(mark.length, -mark.length)
    return replace(start, inner, 0, inner.length)
  }
  return replace(start, mark + selected + mark, mark.length, selected.length)
}
