import type { TFunction } from 'i18next'
import { TAG_CATEGORIES } from '../domain/tables'

/** Those that the first steps offer, and one that only the profile's editor does. */
const NAMED: ReadonlySet<string> = new Set([...TAG_CATEGORIES.keys(), 'Doğa'])

/**
 * The name of a profile's tag. The interests that the application offers are stored in Turkish and have a name in every
 * language; what people typed themselves stays as it is. `t` translates the `social` texts.
 */
export const interestName = (tag: string, t: TFunction<'social'>): string =>
  NAMED.has(tag) ? t(`social:interests.${tag}`) : tag
