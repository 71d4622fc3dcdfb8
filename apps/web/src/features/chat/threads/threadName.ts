const LENGTH = 40

/** The first name of a thread that starts from a message: the beginning of its text. */
export function threadNameFrom(text: string): string {
  const line = text.replace(/\s+/g, ' ').trim()
  if (line.length <= LENGTH) return line
  const characters = new Intl.Segmenter('tr', { granularity: 'grapheme' })
  // By characters as people see them, so that no emoji is cut in half.
  return Array.from(characters.segment(line), ({ segment }) => segment)
    .slice(0, LENGTH)
    .join('')
}
