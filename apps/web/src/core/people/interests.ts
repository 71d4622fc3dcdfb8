import type { TFunction } from 'i18next'

/** The interests that the first steps offer. Stored and compared as they are here, in both languages. */
export const INTEREST_TAGS = [
  'Oyun',
  'Müzik',
  'Film',
  'Yazılım',
  'Tasarım',
  'Fotoğraf',
  'Sanat',
  'Teknoloji',
  'Espor',
  'Kitap',
  'Spor',
  'Çalışma',
  'Anime',
  'Bilim',
  'Seyahat',
] as const

/** The interests that the profile's editor offers. */
export const SUGGESTED_TAGS: readonly string[] = [...INTEREST_TAGS, 'Doğa']

const NAMED: ReadonlySet<string> = new Set(SUGGESTED_TAGS)

/**
 * The name of a profile's tag. The interests that the application offers are stored in Turkish and have a name in every
 * language; what people typed themselves stays as it is. `t` translates the `social` texts.
 */
export const interestName = (tag: string, t: TFunction<'social'>): string =>
  NAMED.has(tag) ? t(`social:interests.${tag}`) : tag
