const LONGEST_TITLE = 90

/** The first line of an announcement is its title, unless it is one long paragraph. */
export function splitAnnouncement(plainText: string): { title: string; body: string } {
  const [first = '', ...rest] = plainText.trim().split(/[\r\n]+/)
  if (rest.length === 0 && first.length > LONGEST_TITLE) return { title: '', body: first }
  return { title: first, body: rest.join(' ') }
}
