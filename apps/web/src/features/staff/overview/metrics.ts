/** The assessment and the format of the overview's numbers. */

import type { LocaleCode } from '@kelva/contract/records'
import type { StaffKpi, StaffOverview } from '@kelva/contract/staff/overview'
import { localeTag } from '../../../core/texts/format'
import { formatStaffBytes, formatStaffNumber, type TrendPoint } from '../kit'

export const BYTE_METRICS: ReadonlySet<string> = new Set(['uploads.bytes', 'storage.bytes'])
/** Lower values are better. */
const INVERTED_METRICS: ReadonlySet<string> = new Set(['reports.new'])
const NEUTRAL_METRICS: ReadonlySet<string> = new Set(['storage.bytes'])

/** A smaller change counts as none. */
const LEAST_CHANGE = 0.005
const COMPACT_FROM = 1_000_000

type KpiChange =
  | { kind: 'noPrevious' | 'same' | 'wasZero' }
  | { kind: 'changed'; isUp: boolean; share: number; judgement: 'good' | 'bad' | null }

/** The change of a number compared with the preceding period of the same length. */
export function kpiChange({ metric, value, previous }: StaffKpi): KpiChange {
  if (value === null || previous === null) return { kind: 'noPrevious' }
  if (previous === 0) return { kind: value === 0 ? 'same' : 'wasZero' }
  const change = (value - previous) / previous
  if (Math.abs(change) < LEAST_CHANGE) return { kind: 'same' }
  const isUp = change > 0
  const isGood = isUp !== INVERTED_METRICS.has(metric)
  return {
    kind: 'changed',
    isUp,
    share: Math.abs(change),
    judgement: NEUTRAL_METRICS.has(metric) ? null : isGood ? 'good' : 'bad',
  }
}

/** The days of one metric. The factor converts the server's unit into the chart's. */
export const seriesPoints = ({ series }: StaffOverview, metric: string, factor = 1): TrendPoint[] =>
  series.map(({ day, values }) => {
    const value = values[metric]
    return { day, value: value === undefined ? undefined : Math.round(value * factor) }
  })

export const formatMetric = (metric: string, value: number | null | undefined, language: LocaleCode): string =>
  (BYTE_METRICS.has(metric) ? formatStaffBytes : formatStaffNumber)(value, language)

/** Next to an axis there is no room for long numbers. */
export function formatAxisNumber(value: number | null | undefined, language: LocaleCode): string {
  if (value == null || value < COMPACT_FROM) return formatStaffNumber(value, language)
  return value.toLocaleString(localeTag(language), { notation: 'compact', maximumFractionDigits: 1 })
}

export const formatShare = (share: number, language: LocaleCode, digits = 0): string =>
  share.toLocaleString(localeTag(language), { style: 'percent', maximumFractionDigits: digits })
