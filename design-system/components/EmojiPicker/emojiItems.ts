import type { ReactNode } from 'react'
import type { IconName } from '../../icons'

/** One emoji on offer: a character, or the picture of a community's own. */
export interface EmojiItem {
  id: string
  name: string
  /** The character in its default tone. */
  native?: string
  /** The character in the five skin tones, lightest first. */
  skins?: readonly string[]
  /** The address of a community emoji's picture. */
  src?: string
  /** Further words for the search. */
  keywords: readonly string[]
  /** Shown, but not for this user or not in this place. */
  locked?: boolean
  lockedReason?: string
}

export interface EmojiCategory {
  id: string
  label: string
  icon?: IconName
  /** Drawn in place of the icon. */
  iconNode?: ReactNode
  emojis: readonly EmojiItem[]
}

/** What a pick reports; the character is in the chosen tone. */
export type PickedEmoji = Pick<EmojiItem, 'id' | 'name' | 'native' | 'src'>

/** The character in a skin tone from 0, the default, to 5. */
export function emojiInTone({ native, skins }: Pick<EmojiItem, 'native' | 'skins'>, tone: number): string | undefined {
  return (tone > 0 && skins?.[tone - 1]) || native
}
