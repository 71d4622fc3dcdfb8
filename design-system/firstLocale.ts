import { inSentence } from '@kelva/shared/writingDirection'
import {
  createContext,
  createElement,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import { UI_FIRST_TR } from './dictionary/firstTr'
import { currentHourCycle, type HourCycle, subscribeHourCycle } from './kitFormat'

export type UiLocale = 'tr' | 'en'
export type UiTextValues = Readonly<Record<string, string | number>>
/** The text of a key in the current language, with its placeholders filled. */
export type UiText = (key: string, values?: UiTextValues) => string

type Dictionary = Readonly<Record<string, string>>

let english: Dictionary | null = null
let loadingEnglish: Promise<void> | null = null

const dictionaryOf = (locale: UiLocale): Dictionary => (locale === 'en' && english) || UI_FIRST_TR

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
    Object.hasOwn(values, name) && values[name] != null ? inSentence(String(values[name])) : placeholder,
  )
}

/** The text of the first dictionary that has the key, with its placeholders filled; for a `count` of 1 that of `key.one`. */
export function uiTextOf(dictionaries: readonly Dictionary[], key: string, values?: UiTextValues): string {
  const source = dictionaries.find((texts) => Object.hasOwn(texts, key))
  const single = String(values?.count) === '1' ? source?.[`${key}.one`] : undefined
  return formatUiText(single ?? source?.[key] ?? key, values)
}

interface LocaleState {
  locale: UiLocale
  dictionary: Dictionary
  /** Part of the context, so that everything with a time in it is rendered again when the clock changes. */
  hourCycle?: HourCycle
}

export const LocaleContext = createContext<LocaleState>({ locale: 'tr', dictionary: UI_FIRST_TR })

/** Provides the kit's texts of a locale: Turkish at once, English as soon as it is loaded. */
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
  const hourCycle = useSyncExternalStore(subscribeHourCycle, currentHourCycle)
  const state = useMemo(() => ({ locale, dictionary, hourCycle }), [locale, dictionary, hourCycle])
  return createElement(LocaleContext.Provider, { value: state }, children)
}

/** The text function of what every page can show from its start on, which must not wait for all the others. */
export function useFirstText() {
  const { dictionary } = useContext(LocaleContext)
  return useCallback((key: keyof typeof UI_FIRST_TR) => uiTextOf([dictionary, UI_FIRST_TR], key), [dictionary])
}

export const useUiLocale = (): UiLocale => useContext(LocaleContext).locale
