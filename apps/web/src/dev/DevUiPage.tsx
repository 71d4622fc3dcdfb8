import type { LocaleCode } from '@kelva/contract/records'
import { useState } from 'react'
import { currentLanguage, setLanguage } from '../core/texts/i18n'
import { DevUiGallery } from './DevUiGallery'

/** The component gallery. It is inside the application's providers, and no address opens it. */
export default function DevUiPage() {
  const [locale, setLocale] = useState(currentLanguage)
  const changeLocale = (language: LocaleCode) => {
    setLocale(language)
    void setLanguage(language)
  }
  return <DevUiGallery locale={locale} onLocaleChange={changeLocale} />
}
