/** A rule in the form of the editor, a flat record with every field; and the request made from it. */
import type { AutoModRuleBody, AutoModRulePatch } from '@kelva/contract/automodRequests'
import {
  AUTOMOD_METADATA_DEFAULTS,
  type AutoModAction,
  type AutoModMetadata,
  type AutoModRule,
  type AutoModTrigger,
  TRIGGER_METADATA_FIELDS,
} from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'

const DEFAULT_TIMEOUT_SEC = 600

/** What a rule looks for. An empty number field is NaN. */
export interface TriggerDraft extends AutoModMetadata {
  trigger: AutoModTrigger
}

export interface RuleDraft extends TriggerDraft {
  name: string
  blockMessage: boolean
  customMessage: string
  sendAlert: boolean
  alertChannelId: Snowflake | ''
  timeout: boolean
  timeoutSec: number
  exemptRoles: Snowflake[]
  exemptChannels: Snowflake[]
  enabled: boolean
}

export const newRuleDraft = (trigger: AutoModTrigger, name: string): RuleDraft => ({
  ...AUTOMOD_METADATA_DEFAULTS,
  name,
  trigger,
  blockMessage: true,
  customMessage: '',
  sendAlert: false,
  alertChannelId: '',
  timeout: false,
  timeoutSec: DEFAULT_TIMEOUT_SEC,
  exemptRoles: [],
  exemptChannels: [],
  enabled: true,
})

export const findRuleAction = <Type extends AutoModAction['type']>(actions: readonly AutoModAction[], type: Type) =>
  actions.find((action): action is Extract<AutoModAction, { type: Type }> => action.type === type)

export function ruleDraftFromRule(rule: AutoModRule): RuleDraft {
  const { name, trigger, metadata, actions, exemptRoles, exemptChannels, enabled } = rule
  const block = findRuleAction(actions, 'BLOCK_MESSAGE')
  const alert = findRuleAction(actions, 'SEND_ALERT')
  const timeout = findRuleAction(actions, 'TIMEOUT')
  return {
    ...newRuleDraft(trigger, name),
    ...metadata,
    blockMessage: block !== undefined,
    customMessage: block?.customMessage ?? '',
    sendAlert: alert !== undefined,
    alertChannelId: alert?.channelId ?? '',
    timeout: timeout !== undefined,
    timeoutSec: timeout?.durationSec ?? DEFAULT_TIMEOUT_SEC,
    exemptRoles,
    exemptChannels,
    enabled,
  }
}

// ── The request ─────────────────────────────────────────────────────────────────────────────────────────────────────

const cleaned = (entries: readonly string[]) => entries.map((entry) => entry.trim()).filter(Boolean)

/** A field as it is sent, without blank entries. Expressions stay unchanged: a blank may be intended. */
export function metadataFieldValue<Field extends keyof AutoModMetadata>(
  draft: TriggerDraft,
  field: Field,
): AutoModMetadata[Field]
export function metadataFieldValue(draft: TriggerDraft, field: keyof AutoModMetadata) {
  if (field === 'keywords' || field === 'allowList') return cleaned(draft[field])
  if (field === 'domains') return cleaned(draft.domains).map((domain) => domain.toLowerCase())
  return draft[field]
}

/** The fields that the draft's trigger uses; no others are sent. */
export function buildRuleMetadata(draft: TriggerDraft): Partial<AutoModMetadata> {
  return Object.fromEntries(
    TRIGGER_METADATA_FIELDS[draft.trigger].map((field) => [field, metadataFieldValue(draft, field)]),
  )
}

export function buildRuleActions(draft: RuleDraft): AutoModAction[] {
  const customMessage = draft.customMessage.trim()
  const actions: AutoModAction[] = []
  if (draft.blockMessage) actions.push({ type: 'BLOCK_MESSAGE', ...(customMessage && { customMessage }) })
  if (draft.sendAlert) actions.push({ type: 'SEND_ALERT', channelId: draft.alertChannelId })
  if (draft.timeout) actions.push({ type: 'TIMEOUT', durationSec: draft.timeoutSec })
  return actions
}

const unique = (ids: readonly Snowflake[]) => [...new Set(ids)]

export const buildRuleBody = (draft: RuleDraft): AutoModRuleBody => ({
  name: draft.name.trim(),
  trigger: draft.trigger,
  metadata: buildRuleMetadata(draft),
  actions: buildRuleActions(draft),
  exemptRoles: unique(draft.exemptRoles),
  exemptChannels: unique(draft.exemptChannels),
  enabled: draft.enabled,
})

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)
const isSameSet = (a: readonly Snowflake[], b: readonly Snowflake[]) => isSame(unique(a).sort(), unique(b).sort())

/** Only what differs from the stored rule; empty without a difference. */
export function buildRulePatch(stored: RuleDraft, draft: RuleDraft): AutoModRulePatch {
  const before = buildRuleBody(stored)
  const after = buildRuleBody(draft)
  const fields = TRIGGER_METADATA_FIELDS[draft.trigger].filter(
    (field) => !isSame(metadataFieldValue(stored, field), metadataFieldValue(draft, field)),
  )
  return {
    ...(after.name !== before.name && { name: after.name }),
    ...(fields.length > 0 && {
      metadata: Object.fromEntries(fields.map((field) => [field, metadataFieldValue(draft, field)])),
    }),
    ...(!isSame(after.actions, before.actions) && { actions: after.actions }),
    ...(!isSameSet(stored.exemptRoles, draft.exemptRoles) && { exemptRoles: after.exemptRoles }),
    ...(!isSameSet(stored.exemptChannels, draft.exemptChannels) && { exemptChannels: after.exemptChannels }),
    ...(after.enabled !== before.enabled && { enabled: after.enabled }),
  }
}
