/**
 * Turns message markup into one short line of plain text.
 */
const ANNOUNCED_LENGTH = 200

/** A message as the screen-reader announcer speaks it. */
export function messagePreviewText(content: string, nameOfUser: (userId: string) => string | null | undefined): string {
  // Mentions and emoji go first: the later removal of `>` and `_` would break their patterns.
  return content
    .replace(/<@!?(\d+)>/g, (_, userId: string) => `@${nameOfUser(userId) ?? ''}`)
    .replace(/<@&\d+>/g, '@rol')
    .replace(/<#\d+>/g, '#kanal')
    .replace(/<a?:(\w+):\d+>/g, ':$1:')
    .replace(/[*_~`|>]+/g, '')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, ANNOUNCED_LENGTH)
}
