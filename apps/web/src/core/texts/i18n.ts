import type { LocaleCode } from '@kelva/contract/records'
import { inSentence } from '@kelva/shared/writingDirection'
import { PRIMARY_KEY } from '@kelva/ui/primaryKey'
import { createInstance, type i18n as I18n, type ReadCallback, type TFunction } from 'i18next'
import {
  cloneElement,
  createElement,
  Fragment,
  type ReactElement,
  type ReactNode,
  useCallback,
  useMemo,
  useSyncExternalStore,
} from 'react'
import { initReactI18next } from 'react-i18next'
import commonTr from '../../../../../locales/tr/common.json'
import shellTr from '../../../../../locales/tr/shell.json'
import { loadQuietly } from '../host/staleChunk'
import { LOCALE_KEY, SUPPORTED_LANGUAGES, setShownLanguage, storedLanguage } from './language'

/** Loaded together with the code of the signed-in frame. */
export const SHELL_NAMESPACES = ['common', 'shell', 'mobile', 'notifications'] as const
/** Loaded by the signed-in frame when it first needs them. */
export const SHELL_DEFERRED_NAMESPACES = ['community', 'social'] as const

const LOCALES_FOLDER = '../../../../../locales/'

type TextModule = { default: Record<string, unknown> }

const files = import.meta.glob<TextModule>([
  '../../../../../locales/*/*.json',
  '!../../../../../locales/tr/common.json',
  '!../../../../../locales/tr/shell.json',
])

/** Every text file that is not built in, by "./locales/<language>/<namespace>.json". */
export const LOCALE_LOADERS = new Map(
  Object.entries(files).map(([file, load]) => [file.replace(LOCALES_FOLDER, './locales/'), load]),
)

/** The texts that were requested with their code. `useTranslation` loads others too, but the screen waits for them. */
const requested = new Set<string>(['common', 'shell'])

export const localeBackend = {
  type: 'backend' as const,
  callbackApi: true as const,
  read(language: string, namespace: string, done: ReadCallback) {
    const load = LOCALE_LOADERS.get(`./locales/${language}/${namespace}.json`)
    if (!load) return done(new Error(`i18n: no ${language}/${namespace}`), null)
    if (!requested.has(namespace)) console.warn(`Forgotten texts: ${namespace}`)
    load()
      // While the page waits for a reload because code is missing, such an import yields nothing.
      .then((texts) => texts.default)
      .then(
        (texts) => done(null, texts),
        (error) => done(error instanceof Error ? error : new Error(String(error)), null),
      )
  },
}

export const i18n: I18n = createInstance()

/** Settles when `common` and `shell` of the chosen language are there, or have failed. */
export const i18nReady: Promise<unknown> = i18n
  .use(initReactI18next)
  .use(localeBackend)
  .init({
    lng: storedLanguage(),
    supportedLngs: [...SUPPORTED_LANGUAGES],
    fallbackLng: false,
    defaultNS: 'common',
    ns: ['common', 'shell'],
    resources: { tr: { common: commonTr, shell: shellTr } },
    partialBundledLanguages: true,
    // React escapes what it renders; escaping here too would show the entities.
    interpolation: { escapeValue: true, escape: inSentence, defaultVariables: { ctrl: PRIMARY_KEY } },
    saveMissing: true,
    missingKeyHandler: (_languages, namespace) => askForForgotten(namespace),
  })

/**
 * For texts with several numbers, where `count` can choose the form for only one, and for numbers that are formatted
 * already: "{{roles}} {{roles, plural(one: role; other: roles)}}".
 */
i18n.services.formatter?.add('plural', (value, _, { one, other }) => (String(value) === '1' ? one : other))

/** The language of the interface. */
export const currentLanguage = (): LocaleCode => (i18n.language === 'en' ? 'en' : 'tr')

/** A percentage as the language of the interface writes it. */
export const percentText = (value: number): string => (currentLanguage() === 'en' ? `${value}%` : `%${value}`)

function subscribeLanguage(listener: () => void): () => void {
  i18n.on('languageChanged', listener)
  return () => i18n.off('languageChanged', listener)
}

/** The language of the interface; the component follows every change. */
export const useLanguage = (): LocaleCode => useSyncExternalStore(subscribeLanguage, currentLanguage)

const tellLanguage = () => {
  setShownLanguage(currentLanguage())
  // For assistive technology.
  document.documentElement.lang = currentLanguage()
}
tellLanguage()
subscribeLanguage(tellLanguage)

/** The language to which the interface is changing; it shows the old one until the texts are there. */
let nextLanguage: LocaleCode | null = null

/** Switches the interface and remembers the choice. */
export async function setLanguage(language: LocaleCode): Promise<void> {
  nextLanguage = language
  try {
    localStorage.setItem(LOCALE_KEY, language)
  } catch {
    // The choice then lasts until the page is closed.
  }
  await i18n.changeLanguage(language)
  if (nextLanguage === language) nextLanguage = null
}

export const isNamespaceLoaded = (namespace: string): boolean => i18n.hasResourceBundle(i18n.language, namespace)

/** Loads what is missing of the given namespaces for the current language. One that fails shows its keys until it comes. */
export async function ensureNamespaces(namespaces: readonly string[]): Promise<void> {
  await Promise.all([loadMissing(namespaces), loadForNextLanguage(namespaces)])
}

/** A change of the language brings only the texts that were known when it began. */
async function loadForNextLanguage(namespaces: readonly string[]): Promise<void> {
  const language = nextLanguage
  if (!language || language === i18n.language) return
  const missing = namespaces.filter((namespace) => !i18n.hasResourceBundle(language, namespace))
  if (missing.length > 0) await i18n.reloadResources(language, missing)
}

async function loadMissing(namespaces: readonly string[]): Promise<void> {
  for (const namespace of namespaces) requested.add(namespace)
  const missing = namespaces.filter((namespace) => !isNamespaceLoaded(namespace))
  if (missing.length === 0) return
  const isRepeated = missing.some((namespace) => failed.has(`${i18n.language}/${namespace}`))
  await i18n.loadNamespaces(missing)
  if (isRepeated) await loadFailedAgain()
}

// ── Texts that nobody has asked for ─────────────────────────────────────────────────────────────────────────────────

/** Components that load their texts late ask for them within this time after their first rendering. */
const LATEST_REQUEST_MS = 500

/** Code is loaded together with its texts. Where one of them was forgotten, its keys show only until it comes. */
function askForForgotten(namespace: string): void {
  if (isNamespaceLoaded(namespace)) return
  setTimeout(() => {
    if (isNamespaceLoaded(namespace) || i18n.services.backendConnector.state[`${i18n.language}|${namespace}`]) return
    console.warn(`Forgotten texts: ${namespace}`)
    void ensureNamespaces([namespace])
  }, LATEST_REQUEST_MS)
}

// ── Texts that could not be loaded ──────────────────────────────────────────────────────────────────────────────────

const FIRST_RETRY_MS = 2000
const LONGEST_RETRY_MS = 15_000

/** By language and namespace; they are requested again only when `i18n` is told to. */
const failed = new Set<string>()
let retryDelay = FIRST_RETRY_MS
let retry: ReturnType<typeof setTimeout> | undefined

i18n.on('failedLoading', (language: string, namespace: string) => {
  failed.add(`${language}/${namespace}`)
  clearTimeout(retry)
  retry = setTimeout(() => void loadFailedAgain(), retryDelay)
})
addEventListener('online', () => void loadFailedAgain())

async function loadFailedAgain(): Promise<void> {
  const { language } = i18n
  const again = [...failed].filter((file) => file.startsWith(`${language}/`)).map((file) => file.split('/')[1] ?? '')
  if (again.length === 0) return
  clearTimeout(retry)
  for (const namespace of again) failed.delete(`${language}/${namespace}`)
  retryDelay = Math.min(LONGEST_RETRY_MS, retryDelay * 2)
  await loadQuietly(() => i18n.reloadResources(language, again))
  if (!again.some(isNamespaceLoaded)) return
  retryDelay = FIRST_RETRY_MS
  // Components that show raw keys read their texts again.
  i18n.emit('languageChanged', i18n.language)
}

/** A loader that fetches code and texts together and resolves with the code once both are there. */
export const loaderWithNamespaces =
  <Module>(load: () => Promise<Module>, namespaces: readonly string[]) =>
  async (): Promise<Module> => {
    const [module] = await Promise.all([load(), ensureNamespaces(namespaces)])
    return module
  }

/** Where texts could not be loaded, their keys show until they come; before that, nothing does. */
function stateOf(namespace: string): 'loaded' | 'failed' | 'coming' {
  if (isNamespaceLoaded(namespace)) return 'loaded'
  return failed.has(`${i18n.language}/${namespace}`) ? 'failed' : 'coming'
}

/** The translation function of one namespace, for components that may show before its texts are there. */
export function useI18nNamespace(namespace: string): { t: TFunction; i18n: I18n } {
  const subscribe = useCallback(
    (listener: () => void) => {
      const stopLanguage = subscribeLanguage(listener)
      if (!isNamespaceLoaded(namespace)) {
        i18n.on('loaded', listener)
        i18n.on('failedLoading', listener)
      }
      return () => {
        stopLanguage()
        i18n.off('loaded', listener)
        i18n.off('failedLoading', listener)
      }
    },
    [namespace],
  )
  const language = useLanguage()
  const state = useSyncExternalStore(subscribe, () => stateOf(namespace))
  const t = useMemo(() => {
    const translate = i18n.getFixedT(language, namespace)
    if (state !== 'coming') return translate
    const quiet = (key: string, values?: Record<string, unknown>) => {
      const text = translate(key, values)
      return text === key ? '' : text
    }
    return quiet as TFunction
  }, [language, namespace, state])
  return { t, i18n }
}

const MARK = '\uE000'
const MARKED_VALUE = /\uE000(\d+)\uE000/g
const TAG_PAIR = /<(\w+)>([\s\S]*?)<\/\1>/g

/**
 * Translates a text with inline element tags. Values are put in only after the tags have been found, so a name that
 * looks like a tag stays a name.
 */
export function translateWithTags(
  t: TFunction,
  key: string,
  values: Record<string, unknown> = {},
  elements: Record<string, ReactElement> = {},
): ReactElement {
  const texts: string[] = []
  const marked = Object.entries(values).map(([name, value]) => {
    // Numbers go in as they are: `count` picks the plural form.
    if (typeof value === 'number') return [name, value]
    texts.push(inSentence(String(value ?? '')))
    return [name, `${MARK}${texts.length - 1}${MARK}`]
  })
  const text = String(t(key, Object.fromEntries(marked)))
  const filled = (part: string) => part.replace(MARKED_VALUE, (_, position) => texts[position] ?? '')

  const parts: ReactNode[] = []
  let end = 0
  let elementCount = 0
  for (const pair of text.matchAll(TAG_PAIR)) {
    const [whole, name = '', inner = ''] = pair
    if (pair.index > end) parts.push(filled(text.slice(end, pair.index)))
    const element = elements[name]
    parts.push(element ? cloneElement(element, { key: `rt${elementCount++}` }, filled(inner)) : filled(inner))
    end = pair.index + whole.length
  }
  if (end < text.length) parts.push(filled(text.slice(end)))
  return createElement(Fragment, null, ...parts)
}
