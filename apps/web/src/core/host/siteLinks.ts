import { SITE_PAGES, type SitePage } from '@kelva/contract/sitePages'
import { SITE_URL } from './config'

/** The page's address on the public web site, in English for `en` and in Turkish for everything else. */
export function siteLink(page: SitePage, language?: string): string {
  return SITE_URL + SITE_PAGES[page][language === 'en' ? 'en' : 'tr']
}
