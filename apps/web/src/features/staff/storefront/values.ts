/** The conversion between the editors' fields and the values of the records. */
import type { LocalizedText } from '@kelva/contract/localizedText'
import type { MarketBadge } from '@kelva/contract/market'
import type { IsoTime, LocaleCode, Snowflake } from '@kelva/contract/records'
import type { BothLanguages } from '@kelva/contract/staff/settings'
import { localeTag } from '../../../core/texts/format'
import { localMinute } from '../../../core/texts/localMinute'
import { withoutGroups } from '../kit'

/** `null` keeps the stored picture; an `id` of null removes it. */
export type ImageFieldValue = { id: Snowflake | null; name: string } | null

/** The request's field for a picture; absent if the user has not changed it. */
export const attachmentMember = <Name extends string>(name: Name, value: ImageFieldValue) =>
  (value ? { [name]: value.id } : {}) as Partial<Record<Name, Snowflake | null>>

/** Additions to a price in the market. */
export interface StorefrontExtras {
  badges: MarketBadge[]
  oldPriceZel: number | null
  amountLabel: string | null
}

export const storefrontDefaults = (item: Partial<StorefrontExtras> | null | undefined): StorefrontExtras => ({
  badges: item?.badges ?? [],
  oldPriceZel: item?.oldPriceZel ?? null,
  amountLabel: item?.amountLabel ?? null,
})

// ── Lira ────────────────────────────────────────────────────────────────────────────────────────────────────────────

export const kurusToText = (kurus: number | null | undefined): string => (kurus ? (kurus / 100).toFixed(2) : '')

export const textToKurus = (text: string): number => Math.round(Number(text.replace(',', '.')) * 100)

/** The typed price, with or without thousands separators, or null if it is none. */
export function typedPrice(text: string): number | null {
  const plain = withoutGroups(text.trim())
  return /^\d+([.,]\d{0,2})?$/.test(plain) ? textToKurus(plain) : null
}

// A provider lists thousands of products, and creating a format takes far longer than using one.
const liraFormats = (language: LocaleCode) => {
  const lira = { style: 'currency', currency: 'TRY' } as const
  return {
    exact: new Intl.NumberFormat(localeTag(language), lira),
    rounded: new Intl.NumberFormat(localeTag(language), { ...lira, maximumFractionDigits: 0 }),
  }
}
const LIRA: Record<LocaleCode, ReturnType<typeof liraFormats>> = { tr: liraFormats('tr'), en: liraFormats('en') }

export const formatTry = (kurus: number, language: LocaleCode): string => LIRA[language].exact.format(kurus / 100)

/** For large sums, in which the kuruş do not matter. */
export const formatTryRounded = (kurus: number, language: LocaleCode): string =>
  LIRA[language].rounded.format(kurus / 100)

// ── Dates ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export const isoToLocalInput = (instant: IsoTime | null | undefined): string =>
  instant ? localMinute(new Date(instant)) : ''

export function localInputToIso(text: string): IsoTime | null {
  const date = new Date(text)
  return text && !Number.isNaN(date.getTime()) ? date.toISOString() : null
}

// ── Texts ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export const NO_TEXT: BothLanguages = { tr: '', en: '' }

/** Whether the text exists in both languages. */
export const isWritten = ({ tr, en }: LocalizedText): boolean => Boolean(tr.trim() && en?.trim())
