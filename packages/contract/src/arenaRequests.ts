/** The bodies and queries of the arena's requests, with their limits: what the platform accepts. */
import { z } from 'zod'
import { ARENA_LANGUAGES, ARENA_LIMITS, ARENA_LISTING_TABS, ARENA_MODES } from './arena'
import { idSchema } from './authSchemas'
import { holdsLink } from './linkText'
import { trimmed, whole } from './requestFields'

const RANK_INDEX_MAX = 10_000
const RATING_TAGS_MAX = 3
const RATING_REASONS_MAX = 6

const regionSchema = z.string().regex(/^[A-Z]{2,4}$/, 'Geçersiz bölge.')
const teamSizeSchema = whole(2, ARENA_LIMITS.teamSizeMax)
const minTrustSchema = whole(1, 100).nullable().default(null)
const rankIndexSchema = whole(0, RANK_INDEX_MAX).nullable().default(null)
const withoutLinks = (max: number) => trimmed(max).refine((text) => !holdsLink(text), 'Bağlantı eklenemez.')
const codeSchema = z.string().regex(/^[a-z][a-z0-9_]{1,31}$/, 'Geçersiz kod.')

/** PUT /arena/profile/:gameId */
export const GameProfileRequest = z.object({
  rankId: idSchema.nullable(),
  roleIds: z.array(idSchema).max(ARENA_LIMITS.profileRolesMax),
  region: regionSchema,
})

/** POST /arena/queue */
export const JoinQueueRequest = z.object({
  gameId: idSchema,
  mode: z.enum(ARENA_MODES),
  teamSize: teamSizeSchema,
  region: regionSchema,
  micRequired: z.boolean().default(false),
  minTrust: minTrustSchema,
  turkishOnly: z.boolean().default(false),
  hasMic: z.boolean().default(false),
  partyId: idSchema.nullable().default(null),
})

/** GET /arena/queue/estimate */
export const WaitEstimateQuery = z.object({
  gameId: idSchema,
  mode: z.enum(ARENA_MODES),
  teamSize: z.coerce.number().pipe(teamSizeSchema),
  region: regionSchema,
})

/** POST /arena/proposals/:id/respond, /arena/squad-invites/:id/respond and /arena/listings/:id/requests/:userId */
export const ArenaAnswer = z.object({ accept: z.boolean() })

/** POST /arena/parties */
export const CreatePartyRequest = z.object({
  gameId: idSchema,
  userIds: z
    .array(idSchema)
    .min(1)
    .max(ARENA_LIMITS.teamSizeMax - 1),
})

/** POST /arena/parties/:id/respond */
export const PartyAnswer = z.object({ accept: z.boolean(), hasMic: z.boolean().default(false) })

/** POST /arena/parties/invite */
export const PartyInviteRequest = z.object({ gameId: idSchema, userId: idSchema })

/** POST /arena/squads/:id/party */
export const SquadPartyRequest = z.object({ gameId: idSchema })

/** GET /arena/listings */
export const ListingsQuery = z.object({
  game: idSchema.optional(),
  tab: z.enum(ARENA_LISTING_TABS).default('all'),
})

/** POST /arena/listings */
export const CreateListingRequest = z
  .object({
    gameId: idSchema,
    mode: z.enum(ARENA_MODES),
    region: regionSchema,
    rankMin: rankIndexSchema,
    rankMax: rankIndexSchema,
    neededRoleIds: z.array(idSchema).max(ARENA_LIMITS.rolesMax).default([]),
    slotsTotal: teamSizeSchema,
    micRequired: z.boolean().default(false),
    language: z.enum(ARENA_LANGUAGES).default('any'),
    minTrust: minTrustSchema,
    description: withoutLinks(ARENA_LIMITS.descriptionMax).default(''),
    autoAccept: z.boolean().default(false),
    communityId: idSchema.nullable().default(null),
    hasMic: z.boolean().default(false),
  })
  .refine(({ rankMin, rankMax }) => rankMin === null || rankMax === null || rankMin <= rankMax, {
    message: 'Rank aralığı geçersiz.',
    path: ['rankMax'],
  })

/** PATCH /arena/listings/:id */
export const ListingChange = z.object({ action: z.enum(['extend', 'close']) })

/** POST /arena/listings/:id/join */
export const JoinListingRequest = z.object({ hasMic: z.boolean().default(false) })

/** PUT /arena/sessions/:id/party-code */
export const PartyCodeRequest = z.object({ code: withoutLinks(ARENA_LIMITS.partyCodeMax).nullable() })

/** POST /arena/sessions/:id/guests */
export const GuestRequest = z.object({ userId: idSchema })

/** POST /arena/sessions/:id/ratings */
export const RatingsRequest = z.object({
  ratings: z
    .array(
      z.object({
        userId: idSchema,
        rematch: z.boolean(),
        tagCodes: z.array(codeSchema).max(RATING_TAGS_MAX).default([]),
        reasonCodes: z.array(codeSchema).max(RATING_REASONS_MAX).default([]),
      }),
    )
    .max(ARENA_LIMITS.teamSizeMax),
  createSquad: z.boolean().default(false),
})
