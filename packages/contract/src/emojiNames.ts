/** What a community's emoji may be called, for the page that asks and the server that decides. */

export const EMOJI_NAME_LENGTH = 32

/** The name as it is stored, or null if the text cannot be a name. */
export function normalizeEmojiName(text: string): string | null {
  const name = text.trim()
  // Only ASCII letters pass, and not by Turkish rules, which would turn `PIKACHU` into `pıkachu`.
  return /^\w{2,}$/.test(name) && name.length <= EMOJI_NAME_LENGTH ? name.toLowerCase() : null
}
