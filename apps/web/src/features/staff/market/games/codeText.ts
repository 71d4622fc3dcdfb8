/** Lists of codes as people bring them. They may hold thousands: a text is passed through once, and no list is made. */

/** Lines with anything on them. */
export function countLines(text: string): number {
  let count = 0
  for (const _ of text.matchAll(/\S[^\n]*/g)) count += 1
  return count
}

/** The text of a file, with the line ends of a text field. Spreadsheets write two bytes a letter, and say so in front. */
export async function readCodes(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer())
  const mark = ((bytes[0] ?? 0) << 8) | (bytes[1] ?? 0)
  const encoding = mark === 0xfffe ? 'utf-16le' : mark === 0xfeff ? 'utf-16be' : 'utf-8'
  return new TextDecoder(encoding).decode(bytes).replace(/\r\n?/g, '\n')
}
