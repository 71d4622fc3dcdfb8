import type { EarnRule } from '@kelva/contract/market'
import { expect, test } from 'vitest'
import { isRuleDone, ruleLimit, ruleProgress } from './ruleProgress'

const ruleOf = (fields: Partial<EarnRule>): EarnRule => ({
  code: 'message_appreciated',
  amount: 5,
  baseAmount: 10,
  period: 'DAY',
  maxPerPeriod: 2,
  maxAmountPerPeriod: null,
  config: {},
  progress: { count: 1 },
  ...fields,
})

test.each<[string, Partial<EarnRule>, ReturnType<typeof ruleProgress>, boolean]>([
  ['a rule counts how often it has paid', {}, { unit: 'times', value: 1, max: 2 }, false],
  ['a full period is done', { progress: { count: 2 } }, { unit: 'times', value: 2, max: 2 }, true],
  [
    'voice counts in minutes, up to what the day asks',
    { code: 'voice_active_daily', config: { minutes: 60 } },
    { unit: 'minutes', value: 60, max: 60 },
    false,
  ],
  [
    'voice without a target counts like the rest',
    { code: 'voice_active_daily' },
    { unit: 'times', value: 1, max: 2 },
    false,
  ],
  [
    'what pays once for each of many things is never done',
    { period: 'ONCE_PER_ENTITY', progress: { count: 9 } },
    null,
    false,
  ],
])('%s', (_, fields, progress, isDone) => {
  const rule = ruleOf(fields)
  expect(ruleProgress(rule, 75)).toEqual(progress)
  expect(isRuleDone(rule)).toBe(isDone)
})

test('the limit of a period is its own, or follows from what the rule usually pays', () => {
  expect(ruleLimit(ruleOf({}))).toBe(20)
  expect(ruleLimit(ruleOf({ maxAmountPerPeriod: 15 }))).toBe(15)
})
