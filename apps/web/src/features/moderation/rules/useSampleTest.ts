import { useEffect, useRef, useState } from 'react'
import RuleTestWorker from './ruleTest.worker?worker'
import { type RuleTestAnswer, RuleTester, type RuleUnderTest } from './ruleTester'

/**
 * The result of a rule for a sample; the last result is shown until the next one is there. Pass the same object while
 * the rule is unchanged: a new one has to be prepared.
 */
export function useSampleTest(rule: RuleUnderTest | null, sample: string): RuleTestAnswer {
  const [answer, setAnswer] = useState<RuleTestAnswer>({ kind: 'empty' })
  const tester = useRef<RuleTester | null>(null)
  const isEmpty = !sample.trim()

  useEffect(() => {
    tester.current = new RuleTester(() => new RuleTestWorker(), setAnswer)
    return () => tester.current?.end()
  }, [])
  useEffect(() => {
    if (rule && !isEmpty) tester.current?.ask(rule, sample)
  }, [rule, sample, isEmpty])

  return isEmpty ? { kind: 'empty' } : answer
}
