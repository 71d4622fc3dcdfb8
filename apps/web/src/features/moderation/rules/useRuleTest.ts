import { useMemo } from 'react'
import type { TriggerDraft } from './ruleDraft'
import type { LinkSettings } from './ruleTest'
import type { RuleTestAnswer } from './ruleTester'
import { useSampleTest } from './useSampleTest'

/** The result of the draft for the sample. */
export function useRuleTest(draft: TriggerDraft, sample: string, links: LinkSettings | null): RuleTestAnswer {
  const tested = useTriggerDraft(draft)
  const rule = useMemo(() => links && { draft: tested, links }, [tested, links])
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
