import {
  createContext,
  createElement,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react'
import { UI_TR } from './dictionary/tr'

export type UiLocale = 'tr' | 'en'
export type UiTextValues = Readonly<Record<string, string | number>>
/** The text of a key in the current language, with its placeholders filled. */
export type UiText = (key: string, values?: UiTextValues) => string

type Dictionary = Readonly<Record<string, string>>

let english: Dictionary | null = null
let loadingEnglish: Promise<void> | null = null

const dictionaryOf = (locale: UiLocale): Dictionary => (locale === 'en' && english) || UI_TR

/** Makes the dictionary of a locale available. Only English needs loading, and it is loaded once. */
export function loadUiEnglish(locale: UiLocale): Promise<void> {
  if (locale === 'tr' || english) return Promise.resolve()
  loadingEnglish ??= import('./dictionary/en').then(
    (module) => {
      english = module.UI_EN
    },
    (error) => {
      loadingEnglish = null // the next request tries again
      throw error
    },
  )
  return loadingEnglish
}

/** Fills `{name}` placeholders; one without a value stays as written, and inserted values are not read again. */
export function formatUiText(text: string, values?: UiTextValues): string {
  if (!values) return text
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) && values[name] != null ? String(values[name]) : placeholder,
  )
}

interface LocaleState {
  locale: UiLocale
  dictionary: Dictionary
}

const LocaleContext = createContext<LocaleState>({ locale: 'tr', dictionary: UI_TR })

/** Gives its subtree the kit texts of a locale: Turkish at once, English as soon as it has been loaded. */
export function UiLocaleProvider({ locale, children }: { locale: UiLocale; children?: ReactNode }) {
  const [, setEnglishArrived] = useState(english !== null)
  useEffect(() => {
    if (locale === 'tr') return
    let current = true
    loadUiEnglish(locale).then(
      () => current && setEnglishArrived(true),
      () => {}, // Turkish stays on screen; the next change of locale tries again
    )
    return () => {
      current = false
    }
  }, [locale])
  const dictionary = dictionaryOf(locale)
  const state = useMemo(() => ({ locale, dictionary }), [locale, dictionary])
  return createElement(LocaleContext.Provider, { value: state }, children)
}

/** The kit's text function; it stays the same while the dictionary does. */
export function useUiText(): UiText {
  const { dictionary } = useContext(LocaleContext)
  return useCallback<UiText>(
    (key, values) => {
      const source = [dictionary, UI_TR as Dictionary].find((texts) => Object.hasOwn(texts, key))
      return formatUiText(source?.[key] ?? key, values)
    },
    [dictionary],
  )
}

export const useUiLocale = (): UiLocale => useContext(LocaleContext).locale

const REMEMBERED_INITIALS = 1000
/** Finding whole characters is slow, and lists draw the same names again and again. */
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

const characters = new Intl.Segmenter('tr', { granularity: 'grapheme' })

function firstCharacter(word: string): string {
  for (const { segment } of characters.segment(word)) return segment
  return ''
}
