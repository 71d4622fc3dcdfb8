/** What a community's emoji may be called, for the page that asks and the server that decides. */
import { toCode } from '@kelva/shared/folding'

export const EMOJI_NAME_LENGTH = 32

/** The name as it is stored, or null if the text cannot be a name. */
export function normalizeEmojiName(text: string): string | null {
  const name = toCode(text.trim())
  return /^\w{2,}$/.test(name) && name.length <= EMOJI_NAME_LENGTH ? name : null
}
