/** The bodies of the requests that write rules of automatic moderation: what the editor checks and the platform accepts. */
import { toCode } from '@kelva/shared/folding'
import { z } from 'zod'
import { idSchema } from './authSchemas'
import { checkRegexSafety } from './automodMatcher'
import { AUTOMOD_LIMITS, AUTOMOD_TRIGGERS, MAX_TIMEOUT_SECONDS } from './moderation'
import { trimmed, whole } from './requestFields'
import { MIN_TIMEOUT_SECONDS } from './timeouts'

export const MAX_EXEMPT_ROLES = 20
export const MAX_EXEMPT_CHANNELS = 50
export const DOMAIN_LENGTH = 253

/**
 * At least one label with its dot must precede the ending, so `localhost` fails, and a star can
 * stand only in front. `*.alt.example.com` divides into `*.`, `alt.`, `example.` and `com`.
 */
const DOMAIN = /^(\*\.)?([a-z0-9-]+\.)+[a-z]{2,24}$/

export const autoModActionSchema = z.discriminatedUnion('type', [
  z.object({
    type: z.literal('BLOCK_MESSAGE'),
    customMessage: trimmed(AUTOMOD_LIMITS.customMessage).optional(),
  }),
  z.object({ type: z.literal('SEND_ALERT'), channelId: idSchema }),
  z.object({ type: z.literal('TIMEOUT'), durationSec: whole(MIN_TIMEOUT_SECONDS, MAX_TIMEOUT_SECONDS) }),
])

/**
 * The order matters: trimming and folding rewrite the value before its length and form are
 * checked. The pattern knows small letters only, so ` *.Alt.Example.COM ` passes just because it
 * has been rewritten by then, and the rewritten form is what the parser returns.
 */
export const domainSchema = z
  .string()
  .trim()
  .overwrite(toCode)
  .max(DOMAIN_LENGTH)
  .regex(DOMAIN, 'Geçerli bir alan adı gir (ör. example.com).')

/**
 * A keyword of nothing but stars passes here, but `keywordKinds` skips it, since no letters remain
 * to search for.
 */
const keyword = trimmed(AUTOMOD_LIMITS.keywordLength).min(1)

/**
 * Length needs no check of its own: `checkRegexSafety` answers `too_long` for empty and overlong
 * patterns. In `(a+)+` the inner plus marks the group as repeating and the outer one repeats it,
 * which gives `nested_quantifier`, of the kind `UNSAFE`.
 */
const regex = z.string().superRefine((pattern, context) => {
  const check = checkRegexSafety(pattern)
  if (check.ok) return
  const { problem, code } = check
  context.addIssue({ code: 'custom', message: `Düzenli ifade reddedildi (${problem}).`, params: { problem, code } })
})

/** Every field may be missing: the defaults are added where a rule is read. */
const metadata = z
  .object({
    keywords: z.array(keyword).max(AUTOMOD_LIMITS.keywords),
    regexes: z.array(regex).max(AUTOMOD_LIMITS.regexes),
    allowList: z.array(keyword).max(AUTOMOD_LIMITS.allowList),
    mentionLimit: whole(AUTOMOD_LIMITS.mentionLimitMin, AUTOMOD_LIMITS.mentionLimitMax),
    linkMode: z.enum(['deny', 'allow']),
    domains: z.array(domainSchema).max(AUTOMOD_LIMITS.domains),
    duplicateLimit: whole(AUTOMOD_LIMITS.duplicateLimitMin, AUTOMOD_LIMITS.duplicateLimitMax),
    duplicateWindowSec: whole(AUTOMOD_LIMITS.duplicateWindowMinSec, AUTOMOD_LIMITS.duplicateWindowMaxSec),
  })
  .partial()

/**
 * Defaults must stay out of these fields, because the patch schema shares them: a default for
 * `enabled` here would switch a rule on whenever somebody merely renamed it.
 */
const ruleFields = {
  name: trimmed(AUTOMOD_LIMITS.nameLength).min(1),
  metadata,
  actions: z
    .array(autoModActionSchema)
    .min(1)
    .max(autoModActionSchema.options.length)
    .refine(
      (actions) => new Set(actions.map(({ type }) => type)).size === actions.length,
      'Her eylem türü bir kez kullanılabilir.',
    ),
  exemptRoles: z.array(idSchema).max(MAX_EXEMPT_ROLES),
  exemptChannels: z.array(idSchema).max(MAX_EXEMPT_CHANNELS),
  enabled: z.boolean(),
}

/** POST /communities/:id/automod/rules */
export const autoModRuleCreateSchema = z.object({
  trigger: z.enum(AUTOMOD_TRIGGERS),
  name: ruleFields.name,
  metadata: metadata.default({}),
  actions: ruleFields.actions,
  exemptRoles: ruleFields.exemptRoles.default([]),
  exemptChannels: ruleFields.exemptChannels.default([]),
  enabled: ruleFields.enabled.default(true),
})
export type AutoModRuleBody = z.input<typeof autoModRuleCreateSchema>

/** PATCH /communities/:id/automod/rules/:ruleId */
export const autoModRulePatchSchema = z.object(ruleFields).partial()
/**
 * Has no `trigger`, so a change cannot turn a rule into one of another kind.
 */
export type AutoModRulePatch = z.input<typeof autoModRulePatchSchema>
