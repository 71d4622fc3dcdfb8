/** What the platform accepts as the value of each of its settings, and what it says of the rest. */
import { z } from 'zod'
import { ARENA_LIMITS } from '../arena'
import { emailSchema, idSchema } from '../authSchemas'
import { autoModRulePatchSchema } from '../automodRequests'
import { CINEMA_LIMITS } from '../cinema'
import { AUTOMOD_LIMITS } from '../moderation'
import { trimmed, whole } from '../requestFields'
import { RELEASE_VERSION_PATTERN } from './releases'
import {
  ARENA_BOUNDS,
  BANNER_TONES,
  DISCOVERY_BOUNDS,
  ECONOMY_BOUNDS,
  ECONOMY_MODES,
  LIMIT_BOUNDS,
  type SettingKey,
  type SettingValues,
  SHOWCASE_MAX,
  SIGNUP_AGE,
} from './settings'

/**
 * Caps `tags` and `reasons` separately; the defaults hold six of each.
 */
const CODES_MAX = 12
const REVIEW_REASONS_MAX = 6

/** A text in both languages; each may be empty unless `min` says otherwise. */
export const bothLanguages = (max: number, min = 0) =>
  z.object({ tr: trimmed(max).min(min), en: trimmed(max).min(min) })

/**
 * Neither trims nor changes case: "TR" passes, "tr" and "EUROPE" do not. Arena game requests use
 * it too, so a change here also affects which regions a game may name.
 */
export const regionCodeSchema = z.string().regex(/^[A-Z]{2,4}$/, 'Bölge kodu 2–4 büyük harf olmalı.')
/**
 * The first letter plus 1 to 31 more characters makes 2 to 32 in all: "mic_off" passes, "x" and
 * "1st" do not.
 */
const code = z.string().regex(/^[a-z][a-z0-9_]{1,31}$/, 'Kod küçük harf, rakam ve _ olmalı.')

/**
 * Entries are compared by code alone: TR, EU, TR gives a set of 2 against 3 entries and fails with
 * `repeated`, while equal labels pass. The list needs at least one entry, and each label needs
 * text in both languages.
 */
const labelled = (codes: z.ZodType<string>, max: number, repeated: string) =>
  z
    .array(z.object({ code: codes, label: bothLanguages(60, 1) }))
    .min(1)
    .max(max)
    .refine((entries) => new Set(entries.map((entry) => entry.code)).size === entries.length, repeated)

type Bounds = Readonly<Record<string, readonly [min: number, max: number]>>

/** A whole number for each of the bounds. */
function wholes<const Given extends Bounds>(bounds: Given) {
  // Each pair becomes one required field: `minAgeDays: [0, 30]` turns into `whole(0, 30)`.
  const fields = Object.entries(bounds).map(([name, [min, max]]) => [name, whole(min, max)])
  // `Object.fromEntries` forgets which names went in; the cast restores them, so that the
  // `satisfies` on the registry can check every field.
  return Object.fromEntries(fields) as { [Name in keyof Given]: z.ZodInt }
}

/**
 * For values that may be fractions, both bounds included: a rank weight of 0.4 passes within [0,
 * 10], where `whole` would refuse it.
 */
const share = ([min, max]: readonly [number, number]) => z.number().min(min).max(max)

/**
 * These four have one pair of bounds for a whole group of values. Left in, `wholes` would turn
 * each into a single number.
 */
const { scoreWeights, declinePenaltyMinutes, trustWeights, raterWeights, ...plainArena } = ARENA_BOUNDS
/**
 * These four are single values that may be fractions, such as the default `trustPrior` of 0.8.
 * What remains goes through `wholes`, so a new entry in `ARENA_BOUNDS` becomes a whole-number
 * field unless it is taken out here or above.
 */
const { trustPrior, trustPriorWeight, friendWeight, newAccountWeight, ...wholeArena } = plainArena

/**
 * `declinePenaltyMinutes` has exactly four places, for the first, second, third and every later
 * decline; the default 0, 1, 5, 15 fills them.
 */
const arena = z.object({
  ...wholes(wholeArena),
  teenPool: z.boolean(),
  regions: labelled(regionCodeSchema, ARENA_LIMITS.regionsMax, 'Bölge kodları tekrar etmemeli.'),
  scoreWeights: z.object({
    rank: share(scoreWeights),
    role: share(scoreWeights),
    trust: share(scoreWeights),
    wait: share(scoreWeights),
  }),
  declinePenaltyMinutes: z.array(whole(...declinePenaltyMinutes)).length(4),
  trustWeights: z.object({
    rematch: share(trustWeights),
    completion: share(trustWeights),
    punctuality: share(trustWeights),
  }),
  trustPrior: share(trustPrior),
  trustPriorWeight: share(trustPriorWeight),
  raterWeights: z.object({
    veryGood: share(raterWeights),
    normal: share(raterWeights),
    low: share(raterWeights),
    newPlayer: share(raterWeights),
  }),
  friendWeight: share(friendWeight),
  newAccountWeight: share(newAccountWeight),
  reviewReasons: z.array(code).min(1).max(REVIEW_REASONS_MAX),
  tags: labelled(code, CODES_MAX, 'Etiket kodları tekrar etmemeli.'),
  reasons: labelled(code, CODES_MAX, 'Sebep kodları tekrar etmemeli.'),
})

/**
 * Taken from the schema for changes to AutoMod rules, so both accept the same lists. A change may
 * leave lists out, hence the `required()` where the registry uses this.
 */
const automodLists = autoModRulePatchSchema.shape.metadata.unwrap().pick({
  keywords: true,
  allowList: true,
  regexes: true,
  domains: true,
})

/**
 * `satisfies` stops compilation when a setting has no schema or its output does not fit
 * `SettingValues`, yet keeps each schema's exact type. Rules between fields come after the fields:
 * an open market in `shadow` mode is refused at `marketEnabled`. With the market closed, either
 * epin switch is refused, and the error sits at `epinTryEnabled` even if only
 * `zelRedeemEpinEnabled` is on.
 */
export const SettingRegistry = {
  maintenanceBanner: z
    .object({ enabled: z.boolean(), tone: z.enum(BANNER_TONES), message: bothLanguages(280) })
    .refine(({ enabled, message }) => !enabled || (message.tr && message.en), {
      message: 'Bant açıkken iki dilde de mesaj gerekli.',
      path: ['message'],
    }),
  registration: z.object({ open: z.boolean(), closedMessage: bothLanguages(280) }),
  discovery: z.object(wholes(DISCOVERY_BOUNDS)),
  feedback: z.object({ enabled: z.boolean() }),
  globalAutomod: automodLists
    .required()
    .extend({ enabled: z.boolean(), message: bothLanguages(AUTOMOD_LIMITS.customMessage) }),
  features: z.object({
    gifs: z.boolean(),
    boards: z.boolean(),
    voice: z.boolean(),
    video: z.boolean(),
    screenShare: z.boolean(),
    communityCreation: z.boolean(),
    recording: z.boolean(),
    cinema: z.boolean(),
    arena: z.boolean(),
  }),
  limits: z.object(wholes(LIMIT_BOUNDS)),
  discoveryShowcase: z.object({ communityIds: z.array(idSchema).max(SHOWCASE_MAX) }),
  desktop: z.object({
    minVersion: z.string().regex(RELEASE_VERSION_PATTERN).nullable(),
  }),
  economy: z
    .object({
      ...wholes(ECONOMY_BOUNDS),
      mode: z.enum(ECONOMY_MODES),
      marketEnabled: z.boolean(),
      zelRedeemEpinEnabled: z.boolean(),
      inviteRequiresPhone: z.boolean(),
      sponsorQuestsEnabled: z.boolean(),
      epinTryEnabled: z.boolean(),
      zelEpinRequiresPhone: z.boolean(),
    })
    // Two people may save at once: one may have switched off the mode that the other's open market needs.
    .refine(({ mode, marketEnabled }) => !marketEnabled || mode === 'staff' || mode === 'live', {
      message: 'Market yalnızca ekonomi açıkken açılabilir.',
      path: ['marketEnabled'],
    })
    .refine((economy) => economy.marketEnabled || !(economy.epinTryEnabled || economy.zelRedeemEpinEnabled), {
      message: 'Market kapalıyken epin satılamaz.',
      path: ['epinTryEnabled'],
    }),
  cinema: z.object({
    maxCommunityMembers: whole(CINEMA_LIMITS.communityMembersMin, CINEMA_LIMITS.communityMembersMax),
  }),
  arena,
  signupAge: z.object({
    minAge: z.int().min(SIGNUP_AGE.min, 'En düşük yaş 15.').max(SIGNUP_AGE.max, 'En yüksek yaş 18.'),
  }),
  deviceVerification: z.object({ enabled: z.boolean() }),
  mailSender: z.object({
    name: trimmed(64).refine(
      (name) => !/[<>"@\\\r\n]/.test(name),
      'Gönderen adında < > " @ \\ ve satır sonu kullanılamaz.',
    ),
    replyTo: z.union([z.string().trim().length(0), emailSchema], 'Geçerli bir e-posta adresi gir.'),
  }),
} satisfies { [Key in SettingKey]: z.ZodType<SettingValues[Key]> }
