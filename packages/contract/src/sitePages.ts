/** The addresses of the public web site's pages that the application links to: legal texts, help and service status. */
export const SITE_PAGES = {
  terms: { tr: '/kullanim-sartlari/', en: '/en/terms/' },
  privacy: { tr: '/gizlilik/', en: '/en/privacy/' },
  /** The notice that Turkish data-protection law requires. */
  kvkk: { tr: '/kvkk/', en: '/en/kvkk/' },
  guidelines: { tr: '/topluluk-kurallari/', en: '/en/community-guidelines/' },
  market: { tr: '/zel-ve-market-kosullari/', en: '/en/zel-and-market-terms/' },
  presale: { tr: '/on-bilgilendirme-formu/', en: '/en/pre-contract-information/' },
  sales: { tr: '/mesafeli-satis-sozlesmesi/', en: '/en/distance-sales-agreement/' },
  help: { tr: '/destek/', en: '/en/help/' },
  contact: { tr: '/iletisim/', en: '/en/contact/' },
  status: { tr: '/durum/', en: '/en/status/' },
} as const

export type SitePage = keyof typeof SITE_PAGES
