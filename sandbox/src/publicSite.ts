/**
 * The public web site belongs to the platform's operator, and the local platform has none. Its pages say so here, each
 * with its own name, so that every link of the application works.
 */

import { SITE_PAGES, type SitePage } from '@kelva/contract/sitePages'
import type { Hono } from 'hono'
import { html } from 'hono/html'
import type { Env } from './http'

/**
 * The Record type makes the compiler demand a title in both languages as soon as the contract
 * gains a page.
 */
const TITLES: Record<SitePage, { tr: string; en: string }> = {
  terms: { tr: 'Kullanım Şartları', en: 'Terms of Service' },
  privacy: { tr: 'Gizlilik Politikası', en: 'Privacy Policy' },
  kvkk: { tr: 'KVKK Aydınlatma Metni', en: 'KVKK Notice' },
  guidelines: { tr: 'Topluluk Kuralları', en: 'Community Guidelines' },
  market: { tr: 'ZEL ve Market Koşulları', en: 'ZEL and Market Terms' },
  presale: { tr: 'Ön Bilgilendirme Formu', en: 'Pre-contract Information' },
  sales: { tr: 'Mesafeli Satış Sözleşmesi', en: 'Distance Sales Agreement' },
  help: { tr: 'Destek', en: 'Help' },
  contact: { tr: 'İletişim', en: 'Contact' },
  status: { tr: 'Hizmet Durumu', en: 'Service Status' },
}

/**
 * The keys must match the languages that publicSite goes through, since they are used as an index
 * there.
 */
const EXPLANATION = {
  tr: 'Bu sayfa platformun web sitesinde durur. Yerel platformun web sitesi yok.',
  en: 'This page stands on the platform’s web site. The local platform has none.',
}

/**
 * Adds one GET route for each page and language, at the addresses that the contract lists, so a
 * page added there needs only a title here.
 */
export function publicSite(app: Hono<Env>) {
  for (const [page, addresses] of Object.entries(SITE_PAGES)) {
    for (const lang of ['tr', 'en'] as const) {
      // Object.entries widens the keys to string, hence the cast. The title is read once, when the
      // route is added, not with each request.
      const title = TITLES[page as SitePage][lang]
      // The html tag escapes the values put into it, so titles and explanations are written as
      // plain text, without entities.
      app.get(addresses[lang], (c) =>
        c.html(html`<!doctype html>
          <html lang="${lang}">
            <meta charset="utf-8" />
            <meta name="viewport" content="width=device-width" />
            <meta name="color-scheme" content="light dark" />
            <title>${title} · KELVA</title>
            <body style="max-width: 40rem; margin: 20vh auto; padding: 0 1.5rem; font: 1rem/1.6 system-ui">
              <h1>${title}</h1>
              <p>${EXPLANATION[lang]}</p>
            </body>
          </html>`),
      )
    }
  }
}
