/** The bodies and queries for the staff's access to content, and the messages for refused ones. */
import { z } from 'zod'
import { idSchema } from '../authSchemas'
import { isoDateTimeSchema, trimmed, whole } from '../requestFields'
import { COMMUNITY_CLEAR_FIELDS, CONTENT_KINDS, GRANT_NOTICES, PROFILE_CLEAR_FIELDS } from './content'
import { staffReasonSchema } from './requests'

/**
 * Upper bound that `pageOf` hands to its range check, so it holds for searches and for the list of
 * grants alike.
 */
const MAX_PAGE = 50
/**
 * Query values arrive as text, so "10" is coerced to 10 before the range is checked. The default
 * sits outermost: a missing limit yields `size` directly, without coercion or range check, so
 * `size` itself must lie between 1 and `MAX_PAGE`. An empty limit is not missing; it is coerced to
 * 0 and goes on to the range check.
 */
const pageOf = (size: number) => z.coerce.number().pipe(whole(1, MAX_PAGE)).default(size)

/**
 * A calendar date without a time, kept as a string: `2026-10-23` passes, while
 * `2026-10-23T00:00:00Z` or `2026-02-30` gets the message.
 */
const day = z.iso.date('Tarih YYYY-AA-GG biçiminde olmalı.').optional()

/** GET /staff/content/search */
export const ContentSearchQuery = z.object({
  kind: z.enum(CONTENT_KINDS).default('messages'),
  q: trimmed(200).default(''),
  user: trimmed(64).optional(),
  community: trimmed(100).optional(),
  channel: idSchema.optional(),
  from: day,
  to: day,
  before: idSchema.optional(),
  limit: pageOf(25),
})

/** POST /staff/content/messages/:id/remove and …/attachments/:id/remove */
export const RemovalRequest = z.object({ reason: staffReasonSchema, grantId: idSchema.optional() })

/**
 * The `const` type parameter keeps the literal names, so the parsed `fields` are typed as their
 * union instead of plain strings. At least one name is required, and at most as many as the list
 * holds: 6 for profiles, 3 for communities. Repeated names are kept and count toward that limit.
 */
const clearing = <const Fields extends readonly [string, ...string[]]>(fields: Fields) =>
  z.object({ fields: z.array(z.enum(fields)).min(1).max(fields.length), reason: staffReasonSchema })

/** POST /staff/content/users/:id/clear */
export const ProfileClearRequest = clearing(PROFILE_CLEAR_FIELDS)

/** POST /staff/content/communities/:id/clear */
export const CommunityClearRequest = clearing(COMMUNITY_CLEAR_FIELDS)

/** GET /staff/content/conversations */
export const ConversationsQuery = z.object({ user: trimmed(64).min(1) })

/** GET /staff/content/grants */
export const GrantsQuery = z.object({ before: idSchema.optional(), limit: pageOf(20) })

/** POST /staff/content/grants */
export const GrantRequest = z
  .object({
    messageId: idSchema.optional(),
    channelId: idSchema.optional(),
    at: isoDateTimeSchema.optional(),
    reportId: idSchema.optional(),
    legalReference: trimmed(200).min(2).optional(),
    reason: staffReasonSchema,
  })
  .refine(({ messageId, channelId, at, reportId }) => messageId || (channelId && at) || reportId, {
    message: 'Bir mesaj ya da bir konuşma ve an seç.',
    path: ['messageId'],
  })
  .refine(({ reportId, legalReference }) => reportId || legalReference, {
    message: 'Bağlı bir şikayet ya da resmî talep numarası gerekli.',
    path: ['reportId'],
  })

/** POST /staff/content/grants/:id/close */
export const GrantCloseRequest = z.object({ note: trimmed(500).optional() })

/** POST /staff/content/grants/:id/notice */
export const GrantNoticeRequest = GrantCloseRequest.extend({ notice: z.enum(GRANT_NOTICES) })
