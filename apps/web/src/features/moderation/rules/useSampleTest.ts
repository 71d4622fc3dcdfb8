import { useEffect, useRef, useState } from 'react'
import RuleTestWorker from './ruleTest.worker?worker'
import { type RuleTestAnswer, RuleTester, type RuleUnderTest } from './ruleTester'

/**
 * What a rule makes of a sample; the last answer stands until the next one is there. Give the same record for as long as the
 * rule is the same: a new one has to be made ready.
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
