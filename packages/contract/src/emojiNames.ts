/** What a community's emoji may be called, for the page that asks and the server that decides. */

export const EMOJI_NAME_LENGTH = 32

/** The name as it is stored, or null where the text can be none. */
export function normalizeEmojiName(text: string): string | null {
  const name = text.trim()
  // Only plain letters pass, and they get their plain small forms: Turkish rules would turn `PIKACHU` into `pıkachu`.
  return /^\w{2,}$/.test(name) && name.length <= EMOJI_NAME_LENGTH ? name.toLowerCase() : null
}
