/*
 * Runs the real i18n module, with its Turkish texts built in and the others loaded on demand. The
 * tests share one instance, so loaded namespaces, replaced loaders and added texts stay for later
 * tests; only the language is set back after each. Tests about how the page starts reset the
 * module registry and import a fresh copy, which still shares `localStorage` with the first.
 */
import { act, renderHook } from '@testing-library/react'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { useTranslation } from 'react-i18next'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  currentLanguage,
  ensureNamespaces,
  i18n,
  i18nReady,
  LOCALE_LOADERS,
  percentText,
  setLanguage,
  translateWithTags,
  useI18nNamespace,
} from './i18n'

beforeEach(() => i18nReady)
afterEach(() => setLanguage('tr'))

test('English loads on demand, is remembered and never falls back to Turkish', async () => {
  expect([i18n.t('errors.network'), percentText(80)]).toEqual(['Sunucuya ulaşılamıyor. Bağlantını kontrol et.', '%80'])
  await setLanguage('en')
  expect([i18n.t('errors.network'), percentText(80)]).toEqual(['Can’t reach the server. Check your connection.', '80%'])
  i18n.addResource('tr', 'common', 'onlyTurkish', 'Merhaba')
  // The key itself comes back, since no fallback language is set.
  expect(i18n.t('onlyTurkish')).toBe('onlyTurkish')
  expect(localStorage.getItem('kelva.locale')).toBe('en')
  expect(document.documentElement.lang).toBe('en')
})

test.each([
  ['en', 'en'],
  ['de', 'tr'],
])('a stored %j starts in %j', async (stored, language) => {
  // Must come before the import: the module reads the stored language once, while it initialises.
  localStorage.setItem('kelva.locale', stored)
  vi.resetModules()
  const page = await import('./i18n')
  await page.i18nReady
  expect(page.currentLanguage()).toBe(language)
  expect(page.i18n.t('actions.retry')).toBe(language === 'en' ? 'Try again' : 'Tekrar dene')
})

test('texts that are first asked for while the language changes are there in the new one', async () => {
  vi.resetModules()
  const page = await import('./i18n')
  await page.i18nReady
  // Not awaited yet: the current language is still Turkish, and the change began without `safety`.
  // `ensureNamespaces` has to load it for the coming language as well.
  const change = page.setLanguage('en')
  await page.ensureNamespaces(['safety'])
  await change
  expect(page.i18n.t('safety:automod.title')).toBe('AutoMod rules')
})

// The two hooks are reported in different places. `useI18nNamespace` loads nothing itself: its
// missing key starts a 500 ms timer that warns and then loads. `useTranslation` loads at once, and
// the backend warns because nobody requested the namespace. Neither namespace may have been loaded
// by an earlier test here.
test.each([
  ['boards', useI18nNamespace, 'mine.title', 'Görevlerim'],
  ['safety', (name: string) => useTranslation(name, { i18n }), 'automod.title', 'AutoMod kuralları'],
] as const)(
  'texts that nobody has asked for, such as %s, load by themselves, and this is reported',
  async (name, useTexts, key, text) => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    const shown = renderHook(() => useTexts(name).t(key))
    // An empty text from the first hook, and no result yet from the second, which suspends.
    expect(shown.result.current).toBeFalsy()
    await vi.waitFor(() => expect(shown.result.current).toBe(text))
    expect(warn).toHaveBeenCalledExactlyOnceWith(`Forgotten texts: ${name}`)
  },
)

test('texts that failed to load are asked for again', async () => {
  expect(currentLanguage()).toBe('tr')
  const load = vi
    .fn()
    .mockRejectedValueOnce('offline')
    .mockResolvedValue({ default: { title: 'Pazar' } })
  // The backend looks up its loader at each read, so replacing the entry is enough.
  LOCALE_LOADERS.set('./locales/tr/market.json', load)
  await ensureNamespaces(['market'])
  expect(i18n.t('market:title')).toBe('title')
  await ensureNamespaces(['market', 'common'])
  expect(i18n.t('market:title')).toBe('Pazar')
  // Loaded by now, so this adds no third call.
  await ensureNamespaces(['market'])
  expect(load).toHaveBeenCalledTimes(2)
})

test('texts that failed to load appear on the screen later, also after code that waits for a reload', async () => {
  vi.useFakeTimers()
  // The first import yields nothing, so reading its `default` throws and counts as a failure like
  // the rejection after it.
  const load = vi
    .fn()
    .mockResolvedValueOnce(undefined)
    .mockRejectedValueOnce('offline')
    .mockResolvedValue({ default: { title: 'Arena' } })
  LOCALE_LOADERS.set('./locales/tr/arena.json', load)
  const shown = renderHook(() => useTranslation('arena', { i18n, useSuspense: false }).t('title'))
  await ensureNamespaces(['arena'])
  expect(shown.result.current).toBe('title')
  // Retries come 2 s after the first failure and, with the delay doubled, 4 s after the second, so
  // the texts arrive at 6 s.
  await act(() => vi.advanceTimersByTimeAsync(30_000))
  vi.useRealTimers()
  expect(shown.result.current).toBe('Arena')
  expect(load).toHaveBeenCalledTimes(3)
})

test('values are inserted as they are, also when they look like references, markup or tags', () => {
  i18n.addResources('tr', 'common', {
    joined: '<b>{{name}}</b> katıldı, <i>{{count}} kişi</i>',
    plain: '{{name}} yazıyor',
    rows_one: '{{count}} satır var',
    rows_other: '{{count}} satır dolusu',
  })
  // `$t(…)` is the nesting syntax of i18next and `$&` a replacement pattern of `String.replace`;
  // neither may take effect in a value.
  expect(i18n.t('plain', { name: '$t(plain) & <b>$&</b>' })).toBe('$t(plain) & <b>$&</b> yazıyor')
  const values = { name: '<i>Ada</i> {{count}}', count: 1 }
  const html = renderToStaticMarkup(translateWithTags(i18n.t, 'joined', values, { b: createElement('b') }))
  // `<i>` has no element, so only its content stays. The name goes in after interpolation and tag
  // matching, which is why its own tag and braces survive.
  expect(html).toBe('<b>&lt;i&gt;Ada&lt;/i&gt; {{count}}</b> katıldı, 1 kişi')
  // `count` must reach i18next as a number to pick `rows_one`.
  expect(renderToStaticMarkup(translateWithTags(i18n.t, 'rows', { count: 1 }))).toBe('1 satır var')
})

test('each number of a text has its own form', () => {
  i18n.addResource(
    'tr',
    'common',
    'sizes',
    '{{roles}} {{roles, plural(one: role; other: roles)}}, {{n}} {{n, plural(one: person is; other: people are)}} here',
  )
  // The form is chosen by comparing the value as text with "1", so numbers that are already
  // formatted work too.
  expect(i18n.t('sizes', { roles: 1, n: '1.2K' })).toBe('1 role, 1.2K people are here')
  expect(i18n.t('sizes', { roles: 0, n: '1' })).toBe('0 roles, 1 person is here')
})
