import { useEffect, useMemo, useRef, useState } from 'react'
import type { RuleDraft } from './ruleDraft'
import type { InviteSettings } from './ruleTest'
import RuleTestWorker from './ruleTest.worker?worker'
import { type RuleTestAnswer, RuleTester } from './ruleTester'

/** What the draft makes of the sample; the last answer stands until the next one is there. */
export function useRuleTest(draft: RuleDraft, sample: string, invites: InviteSettings | null): RuleTestAnswer {
  const [answer, setAnswer] = useState<RuleTestAnswer>({ kind: 'empty' })
  const tester = useRef<RuleTester | null>(null)
  const rule = useMemo(() => invites && { draft, invites }, [draft, invites])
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
