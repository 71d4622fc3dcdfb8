import { useCallback } from 'react'
import { useUiLocale, useUiText } from './locale'

// These run for every row of long lists, and making a formatter costs far more than using one.
const compactByLocale = new Map<string, Intl.NumberFormat>()
const plainByLocale = new Map<string, Intl.NumberFormat>()
const percentByLocale = new Map<string, Intl.NumberFormat>()
const pluralsByLocale = new Map<string, Intl.PluralRules>()

function cached<T>(cache: Map<string, T>, locale: string, make: () => T): T {
  let value = cache.get(locale)
  if (value === undefined) {
    value = make()
    cache.set(locale, value)
  }
  return value
}

const makeCompact = () => new Intl.NumberFormat('en-US', { notation: 'compact', maximumFractionDigits: 1 })

/** A count as badges and rows show it: 999, 1K, 12.3K. The compact form is the same in every language. */
export function formatCount(locale: string, count: number): string {
  if (count >= 1000) return cached(compactByLocale, 'en-US', makeCompact).format(count)
  return cached(plainByLocale, locale, () => new Intl.NumberFormat(locale)).format(count)
}

/** A count as badges show it: nothing above the maximum, which then carries a plus. */
export const capCount = (count: number, max = 99): string => (count > max ? `${max}+` : String(count))

export interface FormatCount {
  (value: number): string
  <T>(value: T): T | string
}

/** `formatCount` in the kit's locale; a value that is no number comes back unchanged. */
export function useFormatCount(): FormatCount {
  const locale = useUiLocale()
  return useCallback(
    (value: unknown) => (typeof value === 'number' ? formatCount(locale, value) : value),
    [locale],
  ) as FormatCount
}

/** The kit text of the plural form that fits a count; the text's `{count}` is the formatted count. */
export function usePluralText(): (key: string, count: number, values?: Record<string, string | number>) => string {
  const locale = useUiLocale()
  const text = useUiText()
  return useCallback(
    (key, count, values) => {
      const category = cached(pluralsByLocale, locale, () => new Intl.PluralRules(locale)).select(count)
      const form = category === 'one' ? 'one' : 'other'
      return text(`${key}.${form}`, { ...values, count: formatCount(locale, count) })
    },
    [locale, text],
  )
}

/** Writes a value from 0 to 100 as a whole percentage in the kit's locale. */
export function usePercentFormat(): (value: number) => string {
  const locale = useUiLocale()
  return useCallback(
    (value) =>
      cached(
        percentByLocale,
        locale,
        () => new Intl.NumberFormat(locale, { style: 'percent', maximumFractionDigits: 0 }),
      ).format(value / 100),
    [locale],
  )
}
