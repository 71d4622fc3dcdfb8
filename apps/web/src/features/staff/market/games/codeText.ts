/** Lists of codes in the forms that people have. They may have thousands of lines, so a text is read only once. */

/** The number of lines that are not empty. */
export function countLines(text: string): number {
  let count = 0
  for (const _ of text.matchAll(/\S[^\n]*/g)) count += 1
  return count
}

/** The text of a file, with the line breaks of a text field. Spreadsheets write UTF-16, with a mark at the start. */
export async function readCodes(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer())
  const mark = ((bytes[0] ?? 0) << 8) | (bytes[1] ?? 0)
  const encoding = mark === 0xfffe ? 'utf-16le' : mark === 0xfeff ? 'utf-16be' : 'utf-8'
  return new TextDecoder(encoding).decode(bytes).replace(/\r\n?/g, '\n')
}
