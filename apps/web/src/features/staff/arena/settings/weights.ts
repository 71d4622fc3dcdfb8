/** Numbers with fractions, as the arena weighs things by them. */
import { ARENA_BOUNDS, type ArenaSettings } from '@kelva/contract/staff/settings'

export interface Weight {
  key: string
  min: number
  max: number
  step: number
}

const read = (text: string) => (text.trim() === '' ? Number.NaN : Number(text.replace(',', '.')))

/** Whether the text says a number at all. */
export const isNumberText = (text: string): boolean => Number.isFinite(read(text))

/** The typed number on the nearest step within the bounds; the least for what is none. */
export function clampToStep(text: string, { min, max, step }: Weight): number {
  const number = read(text)
  if (!Number.isFinite(number)) return min
  // 0.475 lies between two steps, though its quotient by 0.05 is a hair below 9.5.
  const steps = Math.round(Number((number / step).toFixed(6)))
  const onStep = Math.round(steps * step * 1000) / 1000
  return Math.min(max, Math.max(min, onStep))
}

/** Whole numbers are counted, everything else is weighed in twentieths. */
const FINE = new Set(['scoreWeights', 'trustWeights', 'trustPrior', 'raterWeights', 'friendWeight', 'newAccountWeight'])

const weight = (key: string): Weight => {
  const [group = ''] = key.split('.')
  const [min, max] = ARENA_BOUNDS[group as keyof typeof ARENA_BOUNDS]
  return { key, min, max, step: FINE.has(group) ? 0.05 : 1 }
}

export const ARENA_WEIGHT_GROUPS = {
  matching: [
    'scoreWeights.rank',
    'scoreWeights.role',
    'scoreWeights.trust',
    'scoreWeights.wait',
    'rankRangeStart',
    'rankWidenSeconds',
    'rankRangeMaxRanked',
    'rankRangeMaxOther',
    'declinePenaltyMinutes.0',
    'declinePenaltyMinutes.1',
    'declinePenaltyMinutes.2',
    'declinePenaltyMinutes.3',
  ].map(weight),
  trustMath: [
    'trustWeights.rematch',
    'trustWeights.completion',
    'trustWeights.punctuality',
    'trustPrior',
    'trustPriorWeight',
    'trustHalfLifeDays',
    'trustRecentSessions',
    'bandVeryGood',
    'bandGood',
    'bandMedium',
  ].map(weight),
  raters: [
    'raterWeights.veryGood',
    'raterWeights.normal',
    'raterWeights.low',
    'raterWeights.newPlayer',
    'friendWeight',
    'newAccountDays',
    'newAccountWeight',
    'minTagRaters',
  ].map(weight),
} as const

/** A number of the settings, or of a group or list among them. */
export function weightOf(settings: ArenaSettings, key: string): number {
  const [group = '', part] = key.split('.')
  const value = settings[group as keyof ArenaSettings]
  return (part === undefined ? value : (value as unknown as Record<string, unknown>)[part]) as number
}

/** The settings with another number there; everything else stays as it was, in its order. */
export function withWeight(settings: ArenaSettings, key: string, next: number): ArenaSettings {
  const [group = '', part] = key.split('.')
  const value = settings[group as keyof ArenaSettings]
  if (part === undefined) return { ...settings, [group]: next }
  const changed = Array.isArray(value)
    ? value.map((one, index) => (String(index) === part ? next : one))
    : { ...(value as object), [part]: next }
  return { ...settings, [group]: changed }
}
