/** Tries a draft on a sample message, as the platform would judge it. */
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

export interface InviteSettings {
  inviteHosts: readonly string[]
  /** Of the community itself; they are written with their capitals. */
  ownInviteCodes: readonly string[]
}

/** A field that was emptied counts as the number that stands there at first. */
export const numberOr = (value: number, fallback: number): number => (Number.isFinite(value) ? value : fallback)

/** The hosts on which links to communities are known, with the one that the page itself comes from. */
export function testerInviteHosts(pageHost: string): string[] {
  const host = pageHost.toLowerCase().replace(/^www\./, '')
  const configured = import.meta.env.VITE_INVITE_HOSTS?.split(',').map((name: string) => name.trim()) ?? []
  return [...new Set([...INVITE_HOSTS, ...configured, host])].filter(Boolean)
}

/** What costs time to make of a draft, for whoever tries several samples. */
export const prepareRuleTest = (draft: TriggerDraft): AutoModOptions =>
  prepareTrigger(draft.trigger, buildRuleMetadata(draft))

export function runRuleTest(
  draft: TriggerDraft,
  sample: string,
  invites: InviteSettings,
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
  const match = evaluateAutoModTrigger(trigger, { ...metadata, mentionLimit }, message, { ...prepared, ...invites })
  return match ? { kind: 'match', ...match, mentions } : { kind: 'none', mentions }
}
