import { toLowerTr } from '@kelva/shared/folding'
import { messagePlainText } from '../../../core/markup/plainText'
import type { SavedItem } from '../inbox/api'

function foldSavedText(text: string): string {
  return toLowerTr(text).normalize('NFD').replace(/\p{M}/gu, '').replaceAll('ı', 'i')
}

/** Whether a saved message, its note, or the names around it contain the search text. */
export function matchesSaved({ message, note, channel, community }: SavedItem, search: string): boolean {
  const wanted = foldSavedText(search.trim())
  if (!wanted) return true
  const texts = [
    messagePlainText(message.content),
    note,
    message.author?.displayName,
    message.authorName,
    channel.name,
    community?.name,
  ]
  return foldSavedText(texts.map((text) => text ?? '').join(' ')).includes(wanted)
}
