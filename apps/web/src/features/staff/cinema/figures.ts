/** The format of the cinema's numbers. Missing measurements stay empty. */
import { SALON_TYPES, type SalonType } from '@kelva/contract/cinema'
import type { LocaleCode } from '@kelva/contract/records'
import { localeTag } from '../../../core/texts/format'
import { MISSING } from '../kit'

type Figure = number | null | undefined

export const formatShare = (share: Figure, language: LocaleCode): string =>
  share == null ? MISSING : share.toLocaleString(localeTag(language), { style: 'percent', maximumFractionDigits: 1 })

export const formatMeasure = (value: Figure, unit: string, language: LocaleCode): string =>
  value == null ? MISSING : `${value.toLocaleString(localeTag(language))} ${unit}`.trim()

/** One number for each type of salon, in their order. */
export const perSalonType = (
  values: Partial<Record<SalonType, number>>,
  name: (type: SalonType) => string,
  format: (value: Figure) => string,
): string => SALON_TYPES.map((type) => `${name(type)} ${format(values[type])}`).join(' · ')
