/** The bodies and queries of a community's own emoji and of its webhooks. */
import { z } from 'zod'
import { idSchema } from './authSchemas'
import { normalizeEmojiName } from './emojiNames'
import { LIMITS } from './limits'
import { trimmed, whole } from './requestFields'
import { isHexColor } from './validators'
import { WEBHOOK_LIMITS, webhookNameProblem } from './webhooks'

// ── Emoji ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export const EmojiName = z.string().transform((text, context) => {
  // What is checked is also what the parse returns: ' PikaChu ' comes out as 'pikachu', so later
  // code gets the name in its stored form.
  const name = normalizeEmojiName(text)
  if (name !== null) return name
  const message = 'Emoji adı 2–32 karakter olmalı; Türkçe karakter olmadan harf, rakam ve alt çizgi içerebilir.'
  context.addIssue({ code: 'custom', message })
  // The issue added above makes the parse fail; this value only satisfies the types, so the output
  // stays `string` and not `string | null`.
  return z.NEVER
})

/** Those who may use it; an empty list lets everybody. */
const emojiRoles = z.array(idSchema).max(LIMITS.rolesPerCommunity)

/** POST /communities/:id/emojis */
export const CreateEmojiRequest = z.object({
  name: EmojiName,
  attachmentId: idSchema,
  roleIds: emojiRoles.default([]),
})

/** PATCH /communities/:id/emojis/:emojiId */
export const EmojiPatch = z.object({ name: EmojiName, roleIds: emojiRoles }).partial()

// ── Webhooks ────────────────────────────────────────────────────────────────────────────────────────────────────────

const NAME_REFUSALS = {
  required: 'Bir ad gir.',
  tooLong: `Ad en fazla ${WEBHOOK_LIMITS.nameLength} karakter olabilir.`,
  reserved: 'Bu ad kullanılamaz.',
}

/**
 * The problem found serves as the key into NAME_REFUSALS, so each kind needs a text there. A
 * refused name is still returned, but the issue makes the parse fail, so callers never receive it.
 */
const webhookName = z.string().transform((name, context) => {
  const problem = webhookNameProblem(name)
  if (problem) context.addIssue({ code: 'custom', message: NAME_REFUSALS[problem] })
  return name.trim()
})

/** POST /channels/:id/webhooks */
export const CreateWebhookRequest = z.object({ name: webhookName, avatarAttachmentId: idSchema.nullish() })

/** PATCH /webhooks/:id */
export const WebhookPatch = z
  .object({ name: webhookName, channelId: idSchema, avatarAttachmentId: idSchema.nullable() })
  .partial()

/**
 * `canParse` has to come first, since `new URL` throws on text that is no address. `protocol`
 * includes the colon, which is why the pattern ends with one. Addresses with a user name or
 * password are refused.
 */
const isWebAddress = (text: string) => {
  if (!URL.canParse(text)) return false
  const { protocol, username, password } = new URL(text)
  return /^https?:$/.test(protocol) && !username && !password
}

export const webhookUrlSchema = trimmed(2048).refine(isWebAddress, 'Bağlantı http(s) ile başlamalı.')

/**
 * `partial` makes every field optional, so the last check demands a title, a description or an
 * image. A `url`, `color` or `siteName` alone would leave nothing to show as content.
 */
const WebhookEmbed = z
  .object({
    title: trimmed(256),
    description: z.string().max(4096),
    url: webhookUrlSchema,
    color: z.union([z.string().refine(isHexColor), whole(0, 0xffffff)]),
    siteName: trimmed(256),
    imageUrl: webhookUrlSchema,
  })
  .partial()
  .refine(({ title, description, imageUrl }) => title || description || imageUrl, 'Gömülü içerik boş olamaz.')

/**
 * Used for users and for roles, so the limit of 100 applies to each list separately.
 */
const namedTargets = z.array(idSchema).max(100).default([])

/** Whom a text may notify: everybody of the kinds in `parse`, and those named one by one. */
const AllowedMentions = z.object({
  parse: z
    .array(z.enum(['users', 'roles', 'everyone']))
    .max(3)
    .default(['users']),
  users: namedTargets,
  roles: namedTargets,
})
/**
 * The type after parsing, in which the defaults are filled in and all three lists are present.
 * ExecuteWebhookRequest uses `prefault({})` for this: the empty object is itself parsed, so a
 * missing `allowedMentions` becomes `parse: ['users']` with two empty lists.
 */
export type AllowedMentions = z.output<typeof AllowedMentions>

/** POST /webhooks/:id/:token */
export const ExecuteWebhookRequest = z
  .object({
    content: z.string().max(LIMITS.messageLength).default(''),
    username: webhookName.optional(),
    avatarUrl: webhookUrlSchema.optional(),
    embeds: z.array(WebhookEmbed).max(WEBHOOK_LIMITS.embeds).default([]),
    allowedMentions: AllowedMentions.prefault({}),
    flags: whole(0, 1).default(0),
  })
  .refine(({ content, embeds }) => content.trim() || embeds.length > 0, 'İçerik veya gömülü içerik gerekli.')

/** With `wait` the answer is the message. */
export const ExecuteWebhookQuery = z.object({ wait: z.enum(['true', 'false']).default('false') })
