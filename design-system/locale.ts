import { useCallback, useContext } from 'react'
import { UI_TR } from './dictionary/tr'
import { LocaleContext, type UiText, uiTextOf } from './firstLocale'

export * from './firstLocale'

/** The kit's text function; it stays the same while the dictionary does. */
export function useUiText(): UiText {
  const { dictionary } = useContext(LocaleContext)
  return useCallback<UiText>((key, values) => uiTextOf([dictionary, UI_TR], key, values), [dictionary])
}

const REMEMBERED_INITIALS = 1000
/** Finding whole characters is slow, and lists show the same names again and again. */
const initialsByName = new Map<string, string>()

/** One or two initials of a name, in whole characters, so that a name may begin with an emoji. */
export function initialsOf(name: string): string {
  let initials = initialsByName.get(name)
  if (initials === undefined) {
    initials = findInitials(name)
    if (initialsByName.size >= REMEMBERED_INITIALS) initialsByName.clear()
    initialsByName.set(name, initials)
  }
  return initials
}

function findInitials(name: string): string {
  const words = name.trim().split(/\s+/).filter(Boolean)
  const first = words[0]
  const last = words.at(-1)
  if (!first || !last) return '?'
  return (firstCharacter(first) + (words.length > 1 ? firstCharacter(last) : '')).toLocaleUpperCase('tr')
}

/** A letter with nothing that changes it. */
const PLAIN_LETTER = /^[\p{Script=Latin}\d](?!\p{M})/u

/** Created for the first name that needs it: on a slow phone it takes as long as rendering a page's head. */
let characters: Intl.Segmenter | undefined

function firstCharacter(word: string): string {
  const [letter] = PLAIN_LETTER.exec(word) ?? []
  if (letter) return letter
  characters ??= new Intl.Segmenter('tr', { granularity: 'grapheme' })
  for (const { segment } of characters.segment(word)) return segment
  return ''
}
