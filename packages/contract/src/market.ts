/** The market, its currency ZEL and the ways to earn it: what page and platform agree on. */

import type { LocalizedText } from './localizedText'
import type { IsoTime, Snowflake } from './records'

/** The version of the sales texts that an order for lira accepts. */
export const MARKET_TERMS_VERSION = '2026-10-23'

export const MARKET_BADGES = ['NEW', 'DISCOUNT'] as const
export type MarketBadge = (typeof MARKET_BADGES)[number]

/** Characters of one list of codes that the staff bring in. */
export const EPIN_STOCK_TEXT_MAX = 524_288

/** What a slide of the storefront leads to. */
export const MARKET_SLIDE_KINDS = ['GAME', 'ITEM', 'QUEST'] as const
export type MarketSlideKind = (typeof MARKET_SLIDE_KINDS)[number]

export interface MarketImage {
  url: string
  srcSet: string | null
}

// ── What is sold ────────────────────────────────────────────────────────────────────────────────────────────────────

export interface MarketGame {
  id: Snowflake
  slug: string
  name: LocalizedText
  tagline: LocalizedText | null
  /** For cards. */
  poster: MarketImage | null
  /** For the game's own page. */
  banner: MarketImage | null
  logoUrl: string | null
  /** The kind of account or region that its codes work for. */
  platformNote: LocalizedText | null
  description: LocalizedText | null
  howTo: LocalizedText | null
  chips: { zel: boolean; discount: boolean; new: boolean }
}

export interface MarketSlide {
  id: Snowflake
  title: LocalizedText
  subtitle: LocalizedText
  image: MarketImage | null
  /** An in-app path. */
  to: string
  cta: LocalizedText
}

export interface MarketHome {
  slides: MarketSlide[]
  games: MarketGame[]
  /** Whether codes for games are offered. */
  epinTab: boolean
}

export type ItemBlockReason =
  | 'owned'
  | 'balance'
  | 'no-zel-price'
  | 'stock'
  | 'not-yet'
  | 'ended'
  | 'age'
  | 'epin-soon'
  | 'type-soon'
  | 'age-verification'
  | 'risk'
  | 'daily-limit'
  | 'order-max'
  | 'unavailable'
  | 'payment-unavailable'
  | 'no-try-price'
  | 'email'
  | 'phone'
  | 'account-age'
  | 'restricted'
  | 'monthly-cap'
  | 'budget-lock'

export interface ItemBlock {
  reason: ItemBlockReason
  /** ZEL short of the price, or over the month's limit. */
  missing?: number
  at?: IsoTime
}

export type CosmeticType = 'BADGE' | 'NAME_COLOR' | 'FRAME' | 'PROFILE_EFFECT'

/** Prices in lira are whole kuruş. */
export interface MarketItem {
  id: Snowflake
  sku: string
  /** A look to wear, or a code for a game. */
  kind: 'COSMETIC' | 'EPIN'
  cosmeticType: CosmeticType | null
  asset: { variant: string | null; icon: string | null }
  name: LocalizedText
  description: LocalizedText
  priceZel: number | null
  oldPriceZel: number | null
  priceTryKurus: number | null
  oldPriceTryKurus: number | null
  badges?: MarketBadge[]
  /** Null is unlimited. */
  stockLeft: number | null
  availableUntil: IsoTime | null
  owned: boolean
  equipped: boolean
  /** Why it cannot be bought for ZEL now. */
  blocked: ItemBlock | null
  /** Why it cannot be bought for lira now. */
  tryBlocked: ItemBlock | null
  game: (Pick<MarketGame, 'id' | 'name' | 'logoUrl' | 'platformNote'> & Partial<MarketGame>) | null
  /** What one gets in the game, shown large. */
  amountLabel: string | null
  image: MarketImage | null
}

export interface MarketGameDetail {
  game: MarketGame
  items: MarketItem[]
  /** Whether its codes can be bought for lira. */
  epinOpen: boolean
}

// ── Orders ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export type OrderStatus =
  | 'CREATED'
  | 'PAYMENT_PENDING'
  | 'PAID'
  | 'ZEL_RESERVED'
  | 'MANUAL_REVIEW'
  | 'FULFILLING'
  | 'FULFILLED'
  | 'FAILED'
  | 'REFUNDED'
  | 'CANCELLED'

/** Orders in these statuses still change, so pages keep asking for them. */
export const ORDER_POLL_STATUSES: ReadonlySet<OrderStatus> = new Set([
  'CREATED',
  'PAYMENT_PENDING',
  'PAID',
  'FULFILLING',
  'ZEL_RESERVED',
  'MANUAL_REVIEW',
])

/** The code itself comes only from a request of its own. */
export interface OrderDelivery {
  id: Snowflake
  viewed: boolean
}

export interface MarketOrder {
  id: Snowflake
  status: OrderStatus
  items: { item: Pick<MarketItem, 'name'> & Partial<MarketItem> }[]
  totalTryKurus: number | null
  totalZel: number | null
  /** `TRY` for lira; anything else is ZEL. */
  paymentMethod: string
  payment: { url: string } | null
  /** A code, perhaps followed by `;` and details. */
  failureReason: string | null
  invoiceStatus: 'N_A' | 'PENDING' | 'ISSUED' | 'FAILED'
  deliveries: OrderDelivery[]
  termsVersion: string | null
  createdAt: IsoTime
}

// ── ZEL ─────────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface EarningCap {
  used: number
  cap: number
}

export interface WalletSummary {
  balance: number
  /** Held, and not yet to be spent. */
  pending: number
  expiring: { amount: number; at: IsoTime } | null
  caps: { daily: EarningCap; weekly: EarningCap }
}

export const LEDGER_TYPES = [
  'EARN',
  'SPEND',
  'REFUND',
  'EXPIRE',
  'CLAWBACK',
  'FORFEIT',
  'ADMIN_ADJUST',
  'RELEASE_HOLD',
] as const

export interface LedgerEntry {
  id: Snowflake
  type: (typeof LEDGER_TYPES)[number]
  ruleCode: EarnRuleCode | null
  /** Changes of the balance and of what is held, with their signs. */
  amount: number
  pendingAmount: number
  createdAt: IsoTime
}

export const EARN_RULE_CODES = [
  'voice_active_daily',
  'voice_active_hour_bonus',
  'streak_7',
  'message_appreciated',
  'invite_activated',
  'event_hosted',
  'community_milestone_50',
  'community_milestone_250',
  'community_milestone_1000',
  'quest_completed',
  'arena_rating_completed',
  'arena_good_teammate_weekly',
  'arena_squad_formed',
] as const
export type EarnRuleCode = (typeof EARN_RULE_CODES)[number]

export interface EarnRule {
  code: EarnRuleCode
  /** What it pays now, and usually. */
  amount: number
  baseAmount: number
  period: 'DAY' | 'WEEK' | 'MONTH' | 'ONCE' | 'ONCE_PER_ENTITY'
  maxPerPeriod: number
  maxAmountPerPeriod: number | null
  config: Record<string, number>
  progress: { count: number }
}

export interface EarnSummary {
  /** The share of their amounts that rules pay; below 100 when the month's budget runs short. */
  multiplierPercent: number
  caps: WalletSummary['caps']
  rules: EarnRule[]
  voiceMinutesToday: number
}

// ── Quests ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export type QuestBlockReason =
  | 'not-started'
  | 'ended'
  | 'closed'
  | 'age'
  | 'account-age'
  | 'limit'
  | 'incomplete'
  | 'budget'
  | 'paused'
  | 'account'
  | 'too-soon'

export interface Quest {
  id: Snowflake
  title: LocalizedText
  description: LocalizedText
  rewardZel: number
  source: 'PLATFORM' | 'SPONSOR'
  sponsorName: string | null
  goalType: string
  goalValue: number
  progress: number
  endsAt: IsoTime | null
  perUserLimit: number
  /** How often the user has had its reward. */
  claims: number
  linkUrl: string | null
  visitStartedAt: IsoTime | null
  blocked: { reason: QuestBlockReason } | null
}
