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
  // In English texts the day comes first here, but numbers have the usual English form.
  en: { ...numberFormats('en-US'), date: dateFormats('en-GB') },
}

/** The texts of the market, with numbers, dates and prices in the form of the reader's language. */
export function useMarketText() {
  const { t } = useI18nNamespace('market')
  const lang = useLanguage()
  return useMemo(() => {
    const { number, lira, date } = FORMATS[lang]
    return {
      t,
      lang,
      n: (value: number) => number.format(value),
      /** An invalid date must not break the page. */
      date: (instant: IsoTime) => (Number.isNaN(Date.parse(instant)) ? '' : date.format(Date.parse(instant))),
      tl: (kurus: number) => lira.format(kurus / 100),
    }
  }, [t, lang])
}

export type MarketText = ReturnType<typeof useMarketText>
