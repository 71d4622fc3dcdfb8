/** Tests a draft on a sample message, by the same rules as the server. */
import {
  type AutoModOptions,
  evaluateAutoModTrigger,
  INVITE_HOSTS,
  prepareTrigger,
  spamFingerprint,
} from '@kelva/contract/automodMatcher'
import { countMentions } from '@kelva/contract/markup'
import { AUTOMOD_METADATA_DEFAULTS } from '@kelva/contract/moderation'
import { buildRuleMetadata, type TriggerDraft } from './ruleDraft'

export type RuleTestResult =
  | { kind: 'empty' | 'unconfigured' }
  | { kind: 'spam'; fingerprint: string }
  | { kind: 'match'; matched: string; mentions?: number }
  | { kind: 'none'; mentions?: number }

/** What the platform knows of its links. */
export interface LinkSettings {
  inviteHosts: readonly string[]
  ownHosts: readonly string[]
  /** The community's own codes; their capital letters matter. */
  ownInviteCodes: readonly string[]
}

/** An empty number field counts as its default. */
export const numberOr = (value: number, fallback: number): number => (Number.isFinite(value) ? value : fallback)

/** The host names of invite links, including the one of this page. */
export function testerInviteHosts(pageHost: string): string[] {
  const host = pageHost.toLowerCase().replace(/^www\./, '')
  const configured = import.meta.env.VITE_INVITE_HOSTS?.split(',').map((name: string) => name.trim()) ?? []
  return [...new Set([...INVITE_HOSTS, ...configured, host])].filter(Boolean)
}

/** The parts of a draft that take time to prepare, once for several samples. */
export const prepareRuleTest = (draft: TriggerDraft): AutoModOptions =>
  prepareTrigger(draft.trigger, buildRuleMetadata(draft))

export function runRuleTest(
  draft: TriggerDraft,
  sample: string,
  links: LinkSettings,
  prepared = prepareRuleTest(draft),
): RuleTestResult {
  const { trigger } = draft
  if (!sample.trim()) return { kind: 'empty' }
  if (trigger === 'SPAM') return { kind: 'spam', fingerprint: spamFingerprint(sample) }
  const metadata = buildRuleMetadata(draft)
  if (trigger === 'KEYWORD' && !metadata.keywords?.length && !prepared.regexes?.length) return { kind: 'unconfigured' }
  const mentions = trigger === 'MENTION_SPAM' ? countMentions(sample) : undefined
  const mentionLimit = numberOr(draft.mentionLimit, AUTOMOD_METADATA_DEFAULTS.mentionLimit)
  const message = { content: sample, mentionCount: mentions }
  const match = evaluateAutoModTrigger(trigger, { ...metadata, mentionLimit }, message, { ...prepared, ...links })
  return match ? { kind: 'match', ...match, mentions } : { kind: 'none', mentions }
}
