import { useEffect, useMemo, useRef, useState } from 'react'
import type { TriggerDraft } from './ruleDraft'
import type { InviteSettings } from './ruleTest'
import RuleTestWorker from './ruleTest.worker?worker'
import { type RuleTestAnswer, RuleTester } from './ruleTester'

/** What the draft makes of the sample; the last answer stands until the next one is there. */
export function useRuleTest(draft: TriggerDraft, sample: string, invites: InviteSettings | null): RuleTestAnswer {
  const [answer, setAnswer] = useState<RuleTestAnswer>({ kind: 'empty' })
  const tester = useRef<RuleTester | null>(null)
  const tested = useTriggerDraft(draft)
  const rule = useMemo(() => invites && { draft: tested, invites }, [tested, invites])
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

/** Stays the same while only the rule's name or actions change, which is no reason to make it ready once more. */
function useTriggerDraft(draft: TriggerDraft): TriggerDraft {
  const { trigger, keywords, regexes, allowList, mentionLimit, linkMode, domains } = draft
  const { duplicateLimit, duplicateWindowSec } = draft
  return useMemo(
    () => ({
      trigger,
      keywords,
      regexes,
      allowList,
      mentionLimit,
      linkMode,
      domains,
      duplicateLimit,
      duplicateWindowSec,
    }),
    [trigger, keywords, regexes, allowList, mentionLimit, linkMode, domains, duplicateLimit, duplicateWindowSec],
  )
}
