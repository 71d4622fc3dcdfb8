/** The market as its staff look after it: what is sold, where its codes come from, and who buys. */

import type { CosmeticType, MarketBadge, MarketSlideKind, OrderStatus } from '../market'
import type { IsoTime, Snowflake } from '../records'
import type { MarketItemIcon, QuestGoalType, QuestSource } from './choices'
import type { StaffPerson } from './governance'
import type { BothLanguages } from './settings'

interface Picture {
  url: string
}

/** Why the platform itself has taken an item off sale. */
export type PauseReason = 'cost-above-price' | 'product-gone' | 'out-of-stock'

export interface StaffMarketItem {
  id: Snowflake
  sku: string
  kind: 'COSMETIC' | 'EPIN'
  cosmeticType: CosmeticType | null
  asset: { icon: MarketItemIcon | null; variant: string | null }
  name: BothLanguages
  description: BothLanguages
  /** Null where a code is not sold for ZEL. */
  priceZel: number | null
  oldPriceZel: number | null
  priceTryKurus: number | null
  oldPriceTryKurus: number | null
  /** What a code costs the platform. */
  costTryKurus: number | null
  badges: MarketBadge[]
  amountLabel: string | null
  image: Picture | null
  /** How many may be sold; null is unlimited. */
  stock: number | null
  sold: number
  /** Codes that the platform holds itself. Null for all that is not sold out of its own stock. */
  available: number | null
  /** At this number of codes the staff are notified. */
  lowStockThreshold: number
  enabled: boolean
  featured: boolean
  position: number
  availableFrom: IsoTime | null
  availableUntil: IsoTime | null
  minAge: number
  gameId: Snowflake | null
  providerSku: string | null
  autoDisabledAt: IsoTime | null
  /** A `PauseReason`, or one that this page does not know yet. */
  disabledReason: string | null
}

export interface StaffEpinGame {
  id: Snowflake
  slug: string
  name: BothLanguages
  tagline: BothLanguages
  description: BothLanguages
  platformNote: BothLanguages
  howTo: BothLanguages
  logoUrl: string | null
  poster: Picture | null
  banner: Picture | null
  featured: boolean
  enabled: boolean
  position: number
  packages: number
  /** Own codes left over all packages, and the packages that run short. */
  available: number
  lowStock: number
}

// ── Codes ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface StockImportCounts {
  added: number
  duplicates: number
  invalid: number
}

export interface StockImport extends StockImportCounts {
  id: Snowflake
  createdAt: IsoTime
  actor: StaffPerson | null
  /** Codes of this batch still for sale, and those taken back. */
  available: number
  voided: number
}

export interface EpinStock {
  available: number
  delivered: number
  voided: number
  lowStockThreshold: number
  imports: StockImport[]
}

export const PROVIDER_KINDS = ['EPIN', 'PAYMENT', 'INVOICE'] as const

export interface ProviderProduct {
  sku: string
  name: string
  costTryKurus: number
  stock: number | null
}

export interface ProviderSummary {
  /** `mock` marks a stand-in for development; `code` is null if no provider serves the kind. */
  providers: { kind: (typeof PROVIDER_KINDS)[number]; code: string | null; mock: boolean }[]
  /** Whether the platform can encrypt codes. */
  codeKeyReady: boolean
  products: ProviderProduct[]
}

export interface PriceSyncResult {
  checked: number
  disabled: Snowflake[]
  restored: Snowflake[]
}

// ── Storefront and quests ───────────────────────────────────────────────────────────────────────────────────────────

export interface StorefrontSlide {
  id: Snowflake
  image: Picture | null
  title: BothLanguages
  subtitle: BothLanguages
  cta: BothLanguages
  targetType: MarketSlideKind
  targetId: Snowflake | null
  /** Null once the target is gone. */
  targetName: BothLanguages | null
  startsAt: IsoTime | null
  endsAt: IsoTime | null
  position: number
  enabled: boolean
  /** It shows now. */
  live: boolean
}

/** More live slides do not show. */
export const LIVE_SLIDES_MAX = 5

export interface StaffQuest {
  id: Snowflake
  source: QuestSource
  sponsorName: string | null
  title: BothLanguages
  description: BothLanguages
  linkUrl: string | null
  goalType: QuestGoalType
  /** Minutes of talk, otherwise a count. */
  goalValue: number
  rewardZel: number
  budgetZel: number
  spentZel: number
  /** Rewards paid. */
  claims: number
  startsAt: IsoTime
  endsAt: IsoTime
  /** When the budget ran out. */
  closedAt: IsoTime | null
  perUserLimit: number
  minAge: number
  minAccountAgeDays: number
  enabled: boolean
}

// ── Orders ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface StaffMarketOrder {
  id: Snowflake
  user: StaffPerson
  items: { item: { name: BothLanguages } }[]
  totalZel: number | null
  totalTryKurus: number | null
  status: OrderStatus
  failureReason: string | null
  /** Null where there are no codes to look at. */
  codesViewed: boolean | null
  review: { riskScore: number | null; accountAgeDays: number; fulfilledZelEpins: number } | null
  createdAt: IsoTime
}
