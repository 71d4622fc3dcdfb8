/** Numbers with decimals that the arena uses as weights. */
import { ARENA_BOUNDS, type ArenaSettings } from '@kelva/contract/staff/settings'

export interface Weight {
  key: string
  min: number
  max: number
  step: number
}

const read = (text: string) => (text.trim() === '' ? Number.NaN : Number(text.replace(',', '.')))

/** Whether the text is a number. */
export const isNumberText = (text: string): boolean => Number.isFinite(read(text))

/** The typed number, rounded to the nearest step within the bounds; the minimum if it is no number. */
export function clampToStep(text: string, { min, max, step }: Weight): number {
  const number = read(text)
  if (!Number.isFinite(number)) return min
  // Rounding errors: 0.475 / 0.05 is slightly less than 9.5, so the quotient is rounded first.
  const steps = Math.round(Number((number / step).toFixed(6)))
  const onStep = Math.round(steps * step * 1000) / 1000
  return Math.min(max, Math.max(min, onStep))
}

/** These groups have steps of a twentieth; all others have whole numbers. */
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

/** A number of the settings, also from a group or list in them. */
export function weightOf(settings: ArenaSettings, key: string): number {
  const [group = '', part] = key.split('.')
  const value = settings[group as keyof ArenaSettings]
  return (part === undefined ? value : (value as unknown as Record<string, unknown>)[part]) as number
}

/** The settings with one changed number; everything else keeps its value and order. */
export function withWeight(settings: ArenaSettings, key: string, next: number): ArenaSettings {
  const [group = '', part] = key.split('.')
  const value = settings[group as keyof ArenaSettings]
  if (part === undefined) return { ...settings, [group]: next }
  const changed = Array.isArray(value)
    ? value.map((one, index) => (String(index) === part ? next : one))
    : { ...(value as object), [part]: next }
  return { ...settings, [group]: changed }
}
