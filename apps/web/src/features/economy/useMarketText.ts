import type { IsoTime } from '@kelva/contract/records'
import { useMemo } from 'react'
import { useI18nNamespace, useLanguage } from '../../core/texts/i18n'

const dateFormats = (locale: string) => new Intl.DateTimeFormat(locale, { dateStyle: 'long' })
const numberFormats = (locale: string) => ({
  number: new Intl.NumberFormat(locale),
  lira: new Intl.NumberFormat(locale, { style: 'currency', currency: 'TRY' }),
})

const FORMATS = {
  tr: { ...numberFormats('tr-TR'), date: dateFormats('tr-TR') },
  // English readers here write the day first, and numbers as everybody does in English.
  en: { ...numberFormats('en-US'), date: dateFormats('en-GB') },
}

/** The texts of the market, with its numbers, dates and prices as the reader's language writes them. */
export function useMarketText() {
  const { t } = useI18nNamespace('market')
  const lang = useLanguage()
  return useMemo(() => {
    const { number, lira, date } = FORMATS[lang]
    return {
      t,
      lang,
      n: (value: number) => number.format(value),
      /** A broken date is no reason to lose the screen. */
      date: (instant: IsoTime) => (Number.isNaN(Date.parse(instant)) ? '' : date.format(Date.parse(instant))),
      tl: (kurus: number) => lira.format(kurus / 100),
    }
  }, [t, lang])
}

export type MarketText = ReturnType<typeof useMarketText>
