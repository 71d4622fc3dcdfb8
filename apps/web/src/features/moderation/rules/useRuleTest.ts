import { useMemo } from 'react'
import type { TriggerDraft } from './ruleDraft'
import type { InviteSettings } from './ruleTest'
import type { RuleTestAnswer } from './ruleTester'
import { useSampleTest } from './useSampleTest'

/** What the draft makes of the sample. */
export function useRuleTest(draft: TriggerDraft, sample: string, invites: InviteSettings | null): RuleTestAnswer {
  const tested = useTriggerDraft(draft)
  const rule = useMemo(() => invites && { draft: tested, invites }, [tested, invites])
  return useSampleTest(rule, sample)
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
