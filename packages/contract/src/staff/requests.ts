/** The bodies and queries of the requests that the staff make: what the platform accepts, and what it says of the rest. */
import { toCode } from '@kelva/shared/folding'
import { z } from 'zod'
import { ARENA_LIMITS, ARENA_MODES, ARENA_PLATFORMS } from '../arena'
import { birthDateSchema, emailSchema, idSchema } from '../authSchemas'
import {
  FEEDBACK_CONTEXT_MAX,
  FEEDBACK_KINDS,
  FEEDBACK_MESSAGE_MAX,
  FEEDBACK_MESSAGE_MIN,
  FEEDBACK_STATUSES,
} from '../feedback'
import { isoDateTimeSchema, pageLimitSchema, trimmed, whole } from '../requestFields'
import { announcementContentSchema } from './announcements'
import {
  ANNOUNCEMENT_SEGMENTS,
  ARENA_RESTRICTIONS,
  COMMUNITY_FILTERS,
  COMMUNITY_SORTS,
  CONTACT_STATUSES,
  GRANTABLE_BADGES,
  PRIVACY_CHANNELS,
  PRIVACY_FILTERS,
  PRIVACY_REQUEST_KINDS,
  PRIVACY_REQUEST_STATUSES,
  REVIEW_FLAG_FILTERS,
  REVIEW_FLAG_RESTRICTIONS,
  STAFF_NOTE_MAX,
  STAFF_NOTE_TARGETS,
  STAFF_RANGE_DAYS,
  STAFF_RANGE_DEFAULT,
  SUSPEND_DURATIONS,
  USER_FILTERS,
} from './choices'
import { STAFF_AUDIT_ACTIONS, STAFF_AUDIT_TARGETS } from './governance'
import { CREDENTIAL_MAX } from './integrations'
import { RELEASE_VERSION_PATTERN } from './releases'
import { STAFF_ROLES } from './roles'
import { regionCodeSchema } from './settingRegistry'

const LIST_PAGE = 30
const SEARCH_MAX = 100
const BULK_REPORTS_MAX = 50
const NOTHING_CHANGED = 'Değişiklik yok.'

/** Goes into the audit log. */
export const staffReasonSchema = z
  .string('Gerekçe en az 3 karakter olmalı.')
  .trim()
  .min(3, 'Gerekçe en az 3 karakter olmalı.')
  .max(500)
const noteSchema = trimmed(500).optional()

const before = idSchema.optional()
const limit = pageLimitSchema.unwrap().default(LIST_PAGE)
const rangeDays = z.coerce
  .number()
  .refine((days) => (STAFF_RANGE_DAYS as readonly number[]).includes(days))
  .default(STAFF_RANGE_DEFAULT)
const search = trimmed(SEARCH_MAX).default('')
const loginName = z.string().trim().overwrite(toCode).max(32)

/** For changes whose fields are all optional, but at least one must be given. */
const changesSomething = (change: Record<string, unknown>) =>
  Object.entries(change).some(([name, value]) => name !== 'reason' && value !== undefined)

/** For requests that carry nothing but a reason. */
export const ReasonRequest = z.object({ reason: staffReasonSchema })

/** POST /staff/releases/min-version; null goes back to what the server is set to. */
export const MinVersionRequest = z.object({
  version: z.string().trim().regex(RELEASE_VERSION_PATTERN, 'Sürüm 1.2.3 biçiminde olmalı.').nullable(),
  reason: staffReasonSchema,
})

/** GET /staff/overview, /staff/cinema/overview, /staff/arena/overview and /staff/help-votes */
export const RangeQuery = z.object({ days: rangeDays })

// ── Governance ──────────────────────────────────────────────────────────────────────────────────────────────────────

/** POST /staff/sudo */
export const SudoRequest = z.object({ code: z.string().trim().min(6).max(20) })

/** GET /staff/approvals */
export const ApprovalsQuery = z.object({ view: z.enum(['pending', 'history']).default('pending'), before, limit })

/** POST /staff/approvals/:id/approve, …/reject and …/cancel */
export const DecisionRequest = z.object({ note: noteSchema })

/** GET /staff/audit */
export const AuditQuery = z.object({
  action: z.enum(STAFF_AUDIT_ACTIONS).optional(),
  targetType: z.enum(STAFF_AUDIT_TARGETS).optional(),
  targetId: trimmed(64).optional(),
  actorId: idSchema.optional(),
  before: z.string().max(64).optional(),
})

/** POST /staff/team */
export const TeamAddRequest = z.object({
  username: loginName.min(2),
  role: z.enum(STAFF_ROLES),
  reason: staffReasonSchema,
})

/** PUT /staff/team/:userId. Null takes the person out of the team. */
export const TeamRoleRequest = z.object({ role: z.enum(STAFF_ROLES).nullable(), reason: staffReasonSchema })

/** POST /staff/announcements */
export const announcementSchema = announcementContentSchema.extend({ reason: staffReasonSchema })

/** GET /staff/announcements */
export const AnnouncementsQuery = z.object({ before, limit: z.coerce.number().pipe(whole(1, 50)).default(20) })

/** GET /staff/announcements/audience */
export const AudienceQuery = z.object({ segment: z.enum(ANNOUNCEMENT_SEGMENTS) })

/** GET /staff/emails/:name/preview and POST /staff/emails/:name/test */
export const EmailLocale = z.object({ locale: z.enum(['tr', 'en']).default('tr') })

// ── Integrations ────────────────────────────────────────────────────────────────────────────────────────────────────

/** PUT /staff/integrations/:provider/credentials */
export const CredentialsRequest = z.object({
  values: z.record(z.string(), trimmed(CREDENTIAL_MAX).min(1)),
  reason: staffReasonSchema,
})

/** POST /staff/integrations/:provider */
export const IntegrationChangeRequest = z.union([
  z.object({ active: z.boolean(), reason: staffReasonSchema }),
  z.object({ live: z.boolean(), reason: staffReasonSchema }),
])

// ── People and communities ──────────────────────────────────────────────────────────────────────────────────────────

/** GET /staff/users */
export const UsersQuery = z.object({ q: search, filter: z.enum(USER_FILTERS).default('all'), before, limit })

/** POST /staff/users/:id/suspend and /staff/reports/:id/suspend-user */
export const SuspendUserRequest = z.object({ duration: z.enum(SUSPEND_DURATIONS), reason: staffReasonSchema })

/** PUT /staff/users/:id/badges, with all that the person shall have. */
export const BadgesRequest = z.object({
  badges: z.array(z.enum(GRANTABLE_BADGES)).max(GRANTABLE_BADGES.length),
  reason: staffReasonSchema,
})

/** POST /staff/users/:id/birth-date */
export const BirthDateRequest = z.object({ dateOfBirth: birthDateSchema, reason: staffReasonSchema })

/** GET /staff/communities */
export const CommunitiesQuery = z.object({
  q: search,
  filter: z.enum(COMMUNITY_FILTERS).default('all'),
  sort: z.enum(COMMUNITY_SORTS).default('new'),
  cursor: z.string().max(64).optional(),
  limit,
})

/** PATCH /staff/communities/:id */
export const CommunityChangeRequest = z
  .object({
    verified: z.boolean().optional(),
    discoveryBlocked: z.boolean().optional(),
    reason: staffReasonSchema,
  })
  .refine(changesSomething, NOTHING_CHANGED)

/** GET /staff/notes */
export const NotesQuery = z.object({ targetType: z.enum(STAFF_NOTE_TARGETS), targetId: idSchema })

/** POST /staff/notes */
export const NoteRequest = NotesQuery.extend({
  body: z.string('Not boş olamaz.').trim().min(1, 'Not boş olamaz.').max(STAFF_NOTE_MAX),
})

// ── Reports, and who writes to the platform ─────────────────────────────────────────────────────────────────────────

/** POST /staff/reports/bulk */
export const BulkReportsRequest = z.object({
  ids: z.array(idSchema).min(1).max(BULK_REPORTS_MAX),
  status: z.enum(['REVIEWING', 'ACTIONED', 'DISMISSED']),
  resolution: trimmed(512).optional(),
})

/** POST /feedback */
export const FeedbackRequest = z.object({
  kind: z.enum(FEEDBACK_KINDS),
  message: trimmed(FEEDBACK_MESSAGE_MAX).min(FEEDBACK_MESSAGE_MIN),
  context: z
    .object({
      route: z.string().max(FEEDBACK_CONTEXT_MAX.route),
      appVersion: z.string().max(FEEDBACK_CONTEXT_MAX.appVersion),
      platform: z.string().max(FEEDBACK_CONTEXT_MAX.platform),
      locale: z.string().max(FEEDBACK_CONTEXT_MAX.locale),
      viewport: z.string().max(FEEDBACK_CONTEXT_MAX.viewport),
    })
    .partial()
    .default({}),
  attachmentId: idSchema.optional(),
})

/** GET /staff/feedback */
export const FeedbackQuery = z.object({ status: z.enum(FEEDBACK_STATUSES).optional(), before, limit })

/** PATCH /staff/feedback/:id */
export const FeedbackStatusRequest = z.object({ status: z.enum(FEEDBACK_STATUSES) })

/** GET /staff/contact */
export const ContactQuery = z.object({ status: z.enum(CONTACT_STATUSES).optional(), before, limit })

/** PATCH /staff/contact/:id */
export const ContactStatusRequest = z.object({ status: z.enum(CONTACT_STATUSES) })

/** GET /staff/privacy/requests */
export const PrivacyQuery = z.object({ filter: z.enum(PRIVACY_FILTERS).default('open'), before, limit })

/** POST /staff/privacy/requests */
export const PrivacyRequestCreate = z.object({
  kind: z.enum(PRIVACY_REQUEST_KINDS),
  channel: z.enum(PRIVACY_CHANNELS),
  requesterName: trimmed(120).min(1),
  requesterEmail: emailSchema,
  username: loginName.optional(),
  details: trimmed(2000).default(''),
  receivedAt: isoDateTimeSchema.optional(),
})

/** PATCH /staff/privacy/requests/:id */
export const PrivacyRequestUpdate = z
  .object({ status: z.enum(PRIVACY_REQUEST_STATUSES).optional(), resolution: trimmed(2000).optional() })
  .refine(changesSomething, NOTHING_CHANGED)

/** POST /staff/privacy/holds */
export const LegalHoldRequest = z.object({
  username: loginName.min(2),
  /** The number of the official file. */
  reference: trimmed(200).min(2),
  reason: staffReasonSchema,
})

// ── Arena ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** GET /staff/arena/review-flags */
export const ReviewFlagsQuery = z.object({ status: z.enum(REVIEW_FLAG_FILTERS).default('open'), before })

/** POST /staff/arena/review-flags/:id/resolve */
export const ReviewFlagResolve = z.object({
  restrict: z.enum(REVIEW_FLAG_RESTRICTIONS).default('none'),
  reason: staffReasonSchema,
})

/** POST /staff/arena/users/:id/restriction */
export const ArenaRestrictRequest = z.object({ restrict: z.enum(ARENA_RESTRICTIONS), reason: staffReasonSchema })

const isUnique = (values: readonly unknown[]) => new Set(values).size === values.length
const areNamesUnique = (entries: readonly { name: string }[]) =>
  isUnique(entries.map(({ name }) => name.toLocaleLowerCase('tr')))
const nameSchema = trimmed(60).min(1)

/** POST /staff/arena/games and PATCH /staff/arena/games/:id. What has no identifier is new. */
export const ArenaGameRequest = z.object({
  slug: z.string().regex(/^[a-z0-9][a-z0-9-]{1,39}$/, 'Kısa adres küçük harf, rakam ve - olmalı.'),
  name: nameSchema,
  /** Shown on the card of a game without a picture. */
  shortName: trimmed(12).min(1),
  /** Left out where the picture stays as it is; null takes it away. */
  imageAttachmentId: idSchema.nullish(),
  platforms: z.array(z.enum(ARENA_PLATFORMS)).min(1).max(ARENA_PLATFORMS.length),
  teamSizes: z
    .array(whole(2, ARENA_LIMITS.teamSizeMax))
    .min(1)
    .max(ARENA_LIMITS.teamSizeMax - 1)
    .refine(isUnique, 'Takım boyutları tekrar etmemeli.'),
  regions: z.array(regionCodeSchema).min(1).max(ARENA_LIMITS.regionsMax),
  enabled: z.boolean(),
  position: whole(0, 10_000).default(0),
  modes: z
    .array(z.object({ code: z.enum(ARENA_MODES), rankRequired: z.boolean(), enabled: z.boolean() }))
    .min(1)
    .max(ARENA_MODES.length)
    .refine((modes) => isUnique(modes.map(({ code }) => code)), 'Bir mod bir kez eklenebilir.'),
  /** Lowest first. */
  ranks: z
    .array(z.object({ id: idSchema.optional(), name: nameSchema }))
    .max(ARENA_LIMITS.ranksMax)
    .refine(areNamesUnique, 'Rank adları tekrar etmemeli.'),
  roles: z
    .array(
      z.object({
        id: idSchema.optional(),
        name: nameSchema,
        maxPerTeam: whole(1, ARENA_LIMITS.teamSizeMax).nullable(),
      }),
    )
    .max(ARENA_LIMITS.rolesMax)
    .refine(areNamesUnique, 'Rol adları tekrar etmemeli.'),
  reason: staffReasonSchema,
})
