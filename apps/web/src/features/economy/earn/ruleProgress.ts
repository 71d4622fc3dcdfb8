import type { EarnRule } from '@kelva/contract/market'

const VOICE_RULES: ReadonlySet<string> = new Set(['voice_active_daily', 'voice_active_hour_bonus'])

interface RuleProgress {
  /** The unit of the progress: minutes of voice, or how often the rule has paid. */
  unit: 'minutes' | 'times'
  value: number
  max: number
}

/** The user's progress with a rule in its current period; null for rules that pay once for each of many things. */
export function ruleProgress(
  { code, config, period, maxPerPeriod, progress }: EarnRule,
  voiceMinutes: number,
): RuleProgress | null {
  const { minutes = 0 } = config
  if (VOICE_RULES.has(code) && minutes > 0) {
    return { unit: 'minutes', value: Math.min(voiceMinutes, minutes), max: minutes }
  }
  return period === 'ONCE_PER_ENTITY' ? null : { unit: 'times', value: progress.count, max: maxPerPeriod }
}

export const isRuleDone = ({ period, maxPerPeriod, progress }: EarnRule): boolean =>
  period !== 'ONCE_PER_ENTITY' && progress.count >= maxPerPeriod

/** The most ZEL that the rule pays in a period. */
export const ruleLimit = ({ maxAmountPerPeriod, baseAmount, maxPerPeriod }: EarnRule): number =>
  maxAmountPerPeriod ?? baseAmount * maxPerPeriod
