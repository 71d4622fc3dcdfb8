/** The bodies and queries of reports, cases and safety: what forms check before they send, and what the platform accepts. */
import { z } from 'zod'
import { idSchema } from './authSchemas'
import { DELETE_MESSAGE_WINDOWS, LIMITS } from './limits'
import {
  MAX_TIMEOUT_SECONDS,
  MODERATION_ACTIONS,
  MODERATION_CASE_TYPES,
  RAID_LIMITS,
  REPORT_REASONS,
  REPORT_SEVERITIES,
  REPORT_STATUSES,
  REPORT_TARGET_TYPES,
} from './moderation'
import { isoDateTimeSchema, oneOf, pageLimitSchema, reasonSchema, trimmed, whole } from './requestFields'
import { MIN_TIMEOUT_SECONDS } from './timeouts'

/** The longest absence that a prune may ask for. */
const PRUNE_DAYS_MAX = 30
const PRUNE_DAYS = 7
const PRUNE_ROLES_TEXT_MAX = 2000

// ── Reports ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** POST /reports */
export const reportCreateSchema = z.object({
  targetType: z.enum(REPORT_TARGET_TYPES),
  targetId: idSchema,
  reason: z.enum(REPORT_REASONS),
  details: trimmed(LIMITS.reportDetailsLength).default(''),
  /** The community in which the reporter met the reported person. */
  communityId: idSchema.optional(),
})
export type ReportRequest = z.input<typeof reportCreateSchema>

/** GET /communities/:id/reports and /staff/reports */
export const reportListQuerySchema = z.object({
  /** `open` are those that nobody has closed, `resolved` the others. */
  status: z.enum([...REPORT_STATUSES, 'open', 'resolved']).optional(),
  severity: z.enum(REPORT_SEVERITIES).optional(),
  targetType: z.enum(REPORT_TARGET_TYPES).optional(),
  userId: idSchema.optional(),
  before: idSchema.optional(),
  limit: pageLimitSchema,
  /** Only for the platform's own list: its own queue, or that of every community as well. */
  scope: z.enum(['platform', 'all']).default('platform'),
})

/** PATCH /reports/:id */
export const reportPatchSchema = z
  .object({
    status: z.enum(REPORT_STATUSES),
    assigneeId: idSchema.nullable(),
    resolution: reasonSchema.nullable(),
  })
  .partial()
  .refine((patch) => Object.values(patch).some((value) => value !== undefined), 'Değişiklik yok.')
export type ReportPatch = z.input<typeof reportPatchSchema>

// ── Cases ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** POST /communities/:id/cases */
export const moderationCaseCreateSchema = z
  .object({
    userId: idSchema,
    action: z.enum(MODERATION_ACTIONS),
    reason: reasonSchema.default(''),
    durationSec: whole(MIN_TIMEOUT_SECONDS, MAX_TIMEOUT_SECONDS).optional(),
    deleteMessageSeconds: oneOf(DELETE_MESSAGE_WINDOWS, 'Mesaj silme süresi: yok, 1 saat, 24 saat veya 7 gün.').default(
      0,
    ),
    reportId: idSchema.optional(),
    resolveReport: z.boolean().default(true),
    messageId: idSchema.optional(),
  })
  .superRefine(({ action, durationSec, messageId, reason }, context) => {
    const require = (isThere: boolean, field: string, message: string) => {
      if (!isThere) context.addIssue({ code: 'custom', path: [field], message })
    }
    if (action === 'TIMEOUT') require(durationSec !== undefined, 'durationSec', 'Zaman aşımı süresi gerekli.')
    if (action === 'DELETE_MESSAGE') require(messageId !== undefined, 'messageId', 'Silinecek mesaj gerekli.')
    if (action === 'NOTE') require(reason !== '', 'reason', 'Not boş olamaz.')
  })
export type CaseRequest = z.input<typeof moderationCaseCreateSchema>

/** GET /communities/:id/cases */
export const caseListQuerySchema = z.object({
  userId: idSchema.optional(),
  type: z.enum(MODERATION_CASE_TYPES).optional(),
  moderatorId: idSchema.optional(),
  before: idSchema.optional(),
  limit: pageLimitSchema,
})

// ── Safety ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const { thresholdMin, thresholdMax } = RAID_LIMITS

/** PATCH /communities/:id/safety */
export const safetySettingsPatchSchema = z
  .object({
    verificationLevel: whole(0, 4),
    explicitContentFilter: whole(0, 2),
    dmSpamFilter: z.boolean(),
    raidJoinThreshold: z
      .int()
      .refine(
        (joins) => joins === 0 || (joins >= thresholdMin && joins <= thresholdMax),
        `Eşik 0 (kapalı) veya ${thresholdMin}–${thresholdMax} olmalı.`,
      ),
    raidAutoPause: z.boolean(),
    /** Null lets invites work again. */
    invitesPausedUntil: isoDateTimeSchema.nullable(),
  })
  .partial()

// ── Members who stay away ───────────────────────────────────────────────────────────────────────────────────────────

const roleIdList = z
  .string()
  .max(PRUNE_ROLES_TEXT_MAX)
  .default('')
  .transform((text) =>
    text
      .split(',')
      .map((id) => id.trim())
      .filter(Boolean),
  )
  .pipe(z.array(z.string().regex(/^\d{1,20}$/, 'Geçersiz rol kimliği.')))

/** Asks what a prune would do, before it is done. */
export const prunePreviewQuerySchema = z.object({
  days: z.coerce.number().pipe(whole(1, PRUNE_DAYS_MAX)).default(PRUNE_DAYS),
  /** Joined by commas. */
  roles: roleIdList,
})

export const pruneRequestSchema = z.object({
  days: whole(1, PRUNE_DAYS_MAX).default(PRUNE_DAYS),
  roleIds: z.array(idSchema).max(LIMITS.rolesPerCommunity).default([]),
  reason: reasonSchema.optional(),
})
