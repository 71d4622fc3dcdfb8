import type { TFunction } from 'i18next'
import { TAG_CATEGORIES } from '../domain/tables'

/**
 * The name of a profile's tag. The interests that the first steps offer are stored in Turkish and have a name in every
 * language; what people typed themselves stays as it is. `t` translates the `social` texts.
 */
export const interestName = (tag: string, t: TFunction<'social'>): string =>
  TAG_CATEGORIES.has(tag) ? t(`social:interests.${tag}`) : tag
