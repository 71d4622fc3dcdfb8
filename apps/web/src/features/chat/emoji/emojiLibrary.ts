/** The characters of the emoji dataset and the search in them. Large, so it is loaded when somebody first picks an emoji. */
import data, { type EmojiMartData } from '@emoji-mart/data'
import type { EmojiCategory, EmojiItem, IconName } from '@kelva/ui'
import { i18n } from '../../../core/texts/i18n'

export { searchEmoji } from '@kelva/ui'

/**
 * A category without an entry here gets the 'emoji' icon.
 */
const CATEGORY_ICONS: Readonly<Record<string, IconName>> = {
  people: 'emoji',
  nature: 'sun',
  foods: 'flame',
  activity: 'trophy',
  places: 'location',
  objects: 'gift',
  symbols: 'sparkle',
  flags: 'globe',
}

const { categories, emojis } = data as EmojiMartData

/**
 * Returns a list so that flatMap can drop an identifier without any skin. The first skin is the
 * plain character; the others become the variants, or undefined when there are none.
 */
function toItem(id: string): EmojiItem[] {
  const [first, ...skins] = emojis[id]?.skins ?? []
  if (!first) return []
  const { name, keywords } = emojis[id]!
  return [
    {
      id,
      name: id.replaceAll('-', '_'),
      native: first.native,
      skins: skins.length > 0 ? skins.map(({ native }) => native) : undefined,
      keywords: [name.toLowerCase(), ...keywords],
    },
  ]
}

/**
 * Built once, when the module is evaluated, so the chat texts must be loaded by then; a category
 * without a text is labelled with its id.
 */
export const UNICODE_CATEGORIES: readonly EmojiCategory[] = categories.map(({ id, emojis: ids }) => ({
  id,
  label: i18n.t(`chat:emoji.category.${id}`, { defaultValue: id }),
  icon: CATEGORY_ICONS[id] ?? 'emoji',
  emojis: ids.flatMap(toItem),
}))
