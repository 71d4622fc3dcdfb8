/** A text that is better sent as a file. */
export interface LongText {
  /** All of it. */
  text: string
  /** The part for the message box, whose length is limited. */
  inBox: string
}

const FILE_NAME = 'mesaj.txt'

export const unifyLineEnds = (text: string) => text.replace(/\r\n?/g, '\n')

/** The text that a paste has added, found by comparing the box before and after. */
export function pastedPart(before: { text: string; start: number; end: number }, after: string): string {
  return after.slice(before.start, after.length - (before.text.length - before.end))
}

/** The whole of a message that is too long. If the box has cut off a paste, the rest of it is added again. */
export function wholeText(message: string, pasted: LongText | null): LongText {
  const text = pasted?.inBox ? message.replace(pasted.inBox, () => pasted.text) : message
  return { text, inBox: message }
}

export function textFile(text: string): File {
  return new File([text], FILE_NAME, { type: 'text/plain' })
}
