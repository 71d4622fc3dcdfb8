/** What the platform accepts from the staff who look after prices, stock, quests and wallets. */
import { toCode } from '@kelva/shared/folding'
import { z } from 'zod'
import { idSchema } from '../authSchemas'
import { hasCosmeticVariants, isCosmeticVariant } from '../cosmetics'
import { EPIN_STOCK_TEXT_MAX, MARKET_BADGES, MARKET_SLIDE_KINDS } from '../market'
import { isoDateTimeSchema, pageLimitSchema, trimmed, whole } from '../requestFields'
import { MARKET_ITEM_ICONS, QUEST_GOAL_TYPES, QUEST_SOURCES, RISK_FLAG_FILTERS } from './choices'
import { PAYMENT_STATUSES } from './payments'
import { staffReasonSchema } from './requests'
import { bothLanguages } from './settingRegistry'

/**
 * Inclusive, like the other bounds here that go through `whole`.
 */
const POSITION_MAX = 10_000
/**
 * Caps current and former ZEL prices alike, since both use `zelPrice`.
 */
const ZEL_PRICE_MAX = 1_000_000
/**
 * Lira amounts are whole kuruş, a hundredth of a lira, which avoids fractions: 100 is 1 lira.
 */
const KURUS_MIN = 100
/**
 * 100,000 lira. It also caps the purchase cost, which may start at 0 where a selling price may
 * not.
 */
const KURUS_MAX = 10_000_000
/**
 * Stands in for optional texts that a request leaves out, so later code finds both languages
 * present instead of undefined.
 */
const NO_TEXT = { tr: '', en: '' }

/**
 * The short name lets the schemas below list the field as plain `reason`.
 */
const reason = staffReasonSchema
/**
 * May be left out, null or an identifier; the schema keeps absent and null apart.
 */
const attachment = idSchema.nullish()
/**
 * The key must be present, and null says that there is no such moment. Leaving it out is refused,
 * unlike with `attachment`.
 */
const instant = isoDateTimeSchema.nullable()
const position = whole(0, POSITION_MAX)
/**
 * Starts at 1, so 0 cannot stand for "not sold for ZEL"; where a price may be missing, the field
 * is made nullable instead.
 */
const zelPrice = whole(1, ZEL_PRICE_MAX)
const liraPrice = whole(KURUS_MIN, KURUS_MAX)

/**
 * The least that the date check needs. Both ends may be null, so quests, whose dates are required,
 * fit as well as slides, and cosmetic items can map their differently named fields onto it.
 */
interface Span {
  startsAt: string | null
  endsAt: string | null
}
/**
 * A span that is open at either end passes, and equal moments fail. The times are parsed because
 * their offsets may differ: 12:00+03:00 is 09:00 UTC and so comes before 10:00Z, although its text
 * sorts after it.
 */
const endsAfterStart = ({ startsAt, endsAt }: Span) => !startsAt || !endsAt || Date.parse(startsAt) < Date.parse(endsAt)
/**
 * The path ties the complaint to the end field of slides and quests. Cosmetic items have their own
 * message and path, as their field is `availableUntil`.
 */
const END_FIRST = { message: 'Bitiş başlangıçtan sonra olmalı.', path: ['endsAt'] }

// ── What is sold ────────────────────────────────────────────────────────────────────────────────────────────────────

const itemFields = {
  sku: z.string().regex(/^[a-z0-9_]{3,48}$/, 'Kod küçük harf, rakam ve _ olmalı (3–48).'),
  name: bothLanguages(40, 1),
  description: bothLanguages(140),
  icon: z.enum(MARKET_ITEM_ICONS),
  enabled: z.boolean(),
  featured: z.boolean(),
  position,
  imageAttachmentId: attachment,
  badges: z.array(z.enum(MARKET_BADGES)).max(MARKET_BADGES.length).default([]),
  oldPriceZel: zelPrice.nullable().default(null),
  amountLabel: trimmed(24).min(1).nullable().default(null),
  reason,
}

/** POST /staff/market/items and PATCH /staff/market/items/:id, of what people wear. */
export const CosmeticItemInput = z
  .object({
    ...itemFields,
    cosmeticType: z.enum(['BADGE', 'NAME_COLOR', 'FRAME', 'PROFILE_EFFECT']),
    variant: trimmed(24).nullable().default(null),
    priceZel: zelPrice,
    /** Null is unlimited. */
    stock: whole(1, 10_000_000).nullable(),
    availableFrom: instant,
    availableUntil: instant,
    minAge: whole(0, 18),
  })
  .refine(({ oldPriceZel, priceZel }) => oldPriceZel === null || oldPriceZel > priceZel, {
    message: 'Eski fiyat bugünkünden yüksek olmalı.',
    path: ['oldPriceZel'],
  })
  .refine((item) => endsAfterStart({ startsAt: item.availableFrom, endsAt: item.availableUntil }), {
    message: 'Satış bitişi başlangıçtan sonra olmalı.',
    path: ['availableUntil'],
  })
  .refine(
    ({ cosmeticType, variant }) =>
      hasCosmeticVariants(cosmeticType) ? isCosmeticVariant(cosmeticType, variant) : variant === null,
    { message: 'Bu tür için listeden bir görünüm seç (rozetlerin görünümü yoktur).', path: ['variant'] },
  )

/** The same of codes for games, which say so by their `kind`. */
export const EpinItemInput = z
  .object({
    ...itemFields,
    kind: z.literal('EPIN'),
    /** Codes come from a provider as they are sold, or out of the platform's own stock. */
    source: z.enum(['provider', 'manual']).default('provider'),
    /** Null where it is not sold for ZEL. */
    priceZel: zelPrice.nullable().default(null),
    providerSku: trimmed(80).min(1).nullable(),
    priceTryKurus: liraPrice,
    costTryKurus: whole(0, KURUS_MAX).nullable(),
    gameId: idSchema.nullable(),
    lowStockThreshold: whole(0, 10_000).default(5),
    oldPriceTryKurus: liraPrice.nullable().default(null),
  })
  .superRefine((item, context) => {
    // Adds a complaint to one field without stopping, so a single answer can name several fields.
    // It works on the parsed item, where defaults are already filled in: `source` is set even if
    // the request left it out.
    const blame = (field: string, message: string) => context.addIssue({ code: 'custom', message, path: [field] })
    const { priceTryKurus, oldPriceTryKurus, priceZel, oldPriceZel, costTryKurus } = item
    // Null means that no former price is shown. An equal price is refused too: 5000 before and
    // 5000 now is no reduction.
    if (oldPriceTryKurus !== null && oldPriceTryKurus <= priceTryKurus) {
      blame('oldPriceTryKurus', 'Eski fiyat bugünkünden yüksek olmalı.')
    }
    // A former ZEL price needs a current one to be compared with, so 500 before and null now is
    // refused. The null test has to come first, because it also narrows the type for the
    // comparison.
    if (oldPriceZel !== null && (priceZel === null || oldPriceZel <= priceZel)) {
      blame('oldPriceZel', 'Eski ZEL fiyatı bugünkünden yüksek olmalı.')
    }
    // What else is required depends on where the codes come from: the provider's product code
    // here, or the cost and the game for the platform's own stock.
    if (item.source === 'provider') {
      // The field schema already refuses blank text, so what this catches is null.
      if (!item.providerSku) blame('providerSku', 'Sağlayıcı ürün kodu gerekli.')
      // Ends the checks for provider items: the rules below are for manual stock, so a provider
      // item may leave its cost and game null.
      return
    }
    // Compared with null rather than tested for truth, because a cost of 0 is valid. The `else`
    // keeps a missing cost from reaching the comparison. A cost equal to the price passes: 5000
    // against 5000 is accepted, 5001 is not.
    if (costTryKurus === null) blame('costTryKurus', 'Elle stokta alış maliyeti gerekli.')
    else if (costTryKurus > priceTryKurus) blame('costTryKurus', 'Maliyet satış fiyatından yüksek olamaz.')
    // A provider item may have no game, but here null is refused.
    if (!item.gameId) blame('gameId', 'Paketin oyununu seç.')
  })

/** POST /staff/market/games and PATCH /staff/market/games/:id */
export const EpinGameInput = z.object({
  slug: z.string().regex(/^[a-z0-9-]{2,48}$/, 'Kısa ad küçük harf, rakam ve - olmalı (2–48).'),
  name: bothLanguages(48, 1),
  logoAttachmentId: attachment,
  posterAttachmentId: attachment,
  bannerAttachmentId: attachment,
  tagline: bothLanguages(80).default(NO_TEXT),
  description: bothLanguages(400).default(NO_TEXT),
  platformNote: bothLanguages(80).default(NO_TEXT),
  howTo: bothLanguages(2000).default(NO_TEXT),
  featured: z.boolean().default(false),
  enabled: z.boolean(),
  position,
  reason,
})

/** POST /staff/market/slides and PATCH /staff/market/slides/:id */
export const MarketSlideInput = z
  .object({
    imageAttachmentId: attachment,
    title: bothLanguages(60, 1),
    subtitle: bothLanguages(140).default(NO_TEXT),
    cta: bothLanguages(24, 1),
    targetType: z.enum(MARKET_SLIDE_KINDS),
    targetId: idSchema.nullable(),
    startsAt: instant,
    endsAt: instant,
    enabled: z.boolean(),
    position,
    reason,
  })
  .refine(({ targetType, targetId }) => (targetType === 'QUEST') === (targetId === null), {
    message: 'Hedefi seç.',
    path: ['targetId'],
  })
  .refine(endsAfterStart, END_FIRST)

/** POST /staff/market/items/:id/stock */
export const EpinCodeImportInput = z.object({ text: z.string().min(1).max(EPIN_STOCK_TEXT_MAX), reason })

// ── Quests ──────────────────────────────────────────────────────────────────────────────────────────────────────────

/** POST /staff/market/quests and PATCH /staff/market/quests/:id */
export const QuestInput = z
  .object({
    source: z.enum(QUEST_SOURCES),
    sponsorName: trimmed(60).nullable(),
    title: bothLanguages(80, 1),
    description: bothLanguages(400),
    linkUrl: z
      .url({ protocol: /^https$/ })
      .max(500)
      .nullable(),
    goalType: z.enum(QUEST_GOAL_TYPES),
    goalValue: whole(1, 100_000),
    rewardZel: whole(1, 100_000),
    startsAt: isoDateTimeSchema,
    endsAt: isoDateTimeSchema,
    budgetZel: whole(1, 100_000_000),
    perUserLimit: whole(1, 100),
    minAge: whole(0, 18),
    minAccountAgeDays: whole(0, 3650),
    enabled: z.boolean(),
    reason,
  })
  .refine(endsAfterStart, END_FIRST)
  .refine(({ budgetZel, rewardZel }) => budgetZel >= rewardZel, {
    message: 'Bütçe en az bir ödül kadar olmalı.',
    path: ['budgetZel'],
  })
  .refine(({ source, sponsorName }) => source !== 'SPONSOR' || sponsorName, {
    message: 'Sponsorlu görevde sponsor adı gerekli.',
    path: ['sponsorName'],
  })
  .refine(
    ({ goalType, source, linkUrl }) => goalType !== 'LINK_CLICK_AND_RETURN' || (source === 'SPONSOR' && linkUrl),
    {
      message: 'Bağlantı görevi yalnızca sponsorlu olabilir ve bir https bağlantısı ister.',
      path: ['linkUrl'],
    },
  )

/** POST /staff/market/quests/:id/verify */
export const QuestVerifyRequest = z.object({ username: z.string().trim().overwrite(toCode).min(2).max(32), reason })

// ── Earning and wallets ─────────────────────────────────────────────────────────────────────────────────────────────

/** PATCH /staff/economy/rules/:code */
export const RewardRuleInput = z.object({
  /** ZEL for each award, and how many awards, or how much ZEL, a period allows. */
  amount: whole(0, 100_000),
  maxPerPeriod: whole(0, 10_000),
  maxAmountPerPeriod: whole(0, 1_000_000).nullable(),
  enabled: z.boolean(),
  config: z.record(z.string().max(40), whole(0, 1_000_000)),
  reason,
})

/** GET /staff/economy/risk */
export const RiskFlagsQuery = z.object({
  filter: z.enum(RISK_FLAG_FILTERS).default('open'),
  userId: idSchema.optional(),
  before: idSchema.optional(),
  limit: pageLimitSchema,
})

/** POST /staff/economy/risk/:id/resolve */
export const RiskResolveRequest = z.object({ resolution: staffReasonSchema })

/** POST /staff/economy/wallets/:userId/adjust */
export const WalletAdjustInput = z.object({
  amount: whole(-1_000_000, 1_000_000).refine((amount) => amount !== 0, 'Miktar 0 olamaz.'),
  reason,
})

// ── Payments ────────────────────────────────────────────────────────────────────────────────────────────────────────

const day = z.iso.date('Tarih YYYY-AA-GG biçiminde olmalı.').optional()

/**
 * The base of both the payment list and its export, so a filter added here works for the two
 * alike. The list adds a cursor and a page size, the export a reason. Each filter may be left out,
 * and an empty object passes.
 */
const paymentFilters = z.object({
  status: z.enum(PAYMENT_STATUSES).optional(),
  provider: trimmed(24).optional(),
  /** Username or account. */
  user: trimmed(64).optional(),
  /** The id of the order, or any number from the provider. */
  ref: trimmed(128).optional(),
  from: day,
  to: day,
})
/**
 * The shape after parsing, with texts already trimmed. It holds the filters alone, so code that
 * takes it can serve the list and the export without knowing about paging or the reason.
 */
export type PaymentFilters = z.infer<typeof paymentFilters>

/** GET /staff/payments */
export const PaymentsQuery = paymentFilters.extend({ before: idSchema.optional(), limit: pageLimitSchema })

/** POST /staff/payments/export */
export const PaymentExportRequest = paymentFilters.extend({ reason })

/** GET /staff/market/orders */
export const OrdersQuery = z.object({
  userId: idSchema.optional(),
  before: idSchema.optional(),
  limit: pageLimitSchema,
})
