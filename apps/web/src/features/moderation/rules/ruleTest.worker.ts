/** Judges samples apart from the page, which ends this worker when an expression takes too long. */
import type { TriggerDraft } from './ruleDraft'
import { type InviteSettings, prepareRuleTest, type RuleTestResult, runRuleTest } from './ruleTest'

/** Without a rule, the sample is for the last one. */
export interface RuleTestRequest {
  rule?: { draft: TriggerDraft; invites: InviteSettings }
  sample: string
}

/** The first word says that the code has been loaded, and time begins to count. */
export type RuleTestReply = 'ready' | RuleTestResult

const reply = (message: RuleTestReply) => self.postMessage(message)

let last: (NonNullable<RuleTestRequest['rule']> & { prepared: ReturnType<typeof prepareRuleTest> }) | undefined

self.onmessage = ({ data: { rule, sample } }: MessageEvent<RuleTestRequest>) => {
  if (rule) last = { ...rule, prepared: prepareRuleTest(rule.draft) }
  if (last) reply(runRuleTest(last.draft, sample, last.invites, last.prepared))
}

reply('ready')
