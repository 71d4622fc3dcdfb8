import { useMemo } from 'react'
import type { TriggerDraft } from './ruleDraft'
import type { InviteSettings } from './ruleTest'
import type { RuleTestAnswer } from './ruleTester'
import { useSampleTest } from './useSampleTest'

/** The result of the draft for the sample. */
export function useRuleTest(draft: TriggerDraft, sample: string, invites: InviteSettings | null): RuleTestAnswer {
  const tested = useTriggerDraft(draft)
  const rule = useMemo(() => invites && { draft: tested, invites }, [tested, invites])
  return useSampleTest(rule, sample)
}

/** The same object while only the rule's name or actions change: the worker need not prepare it again. */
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
