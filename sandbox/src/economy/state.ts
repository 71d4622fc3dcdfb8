/** What the economy remembers: the shop, its orders, the quests, and what each person has. */

import type { LocalizedText } from '@kelva/contract/localizedText'
import type {
  CosmeticType,
  EarnRuleCode,
  MarketBadge,
  MarketGame,
  MarketOrder,
  MarketSlide,
  MarketSlideKind,
  OrderStatus,
  Quest,
} from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import type { RiskFlag } from '@kelva/contract/staff/economy'
import type { PauseReason, ProviderProduct } from '@kelva/contract/staff/market'
import { EARN_RULES, type RuleState } from './earningRules'
import { type Parcel, Wallet, type WalletEntry } from './wallet'

/** Prices in lira are whole kuruş. */
export interface ShopItem {
  id: Snowflake
  sku: string
  kind: 'COSMETIC' | 'EPIN'
  cosmeticType: CosmeticType | null
  variant: string | null
  icon: string | null
  name: LocalizedText
  description: LocalizedText
  priceZel: number | null
  oldPriceZel: number | null
  priceTryKurus: number | null
  oldPriceTryKurus: number | null
  badges: MarketBadge[]
  isFeatured: boolean
  enabled: boolean
  position: number
  /** The platform itself has taken it off sale. */
  paused: { at: number; reason: PauseReason } | null
  /** For cosmetics; null is unlimited. Codes are counted in `codes`. */
  stock: number | null
  /** The platform's own codes, for items that the provider does not deliver. */
  codes: string[]
  batches: CodeBatch[]
  /** What the provider calls it, when its codes come from there as they are sold. */
  providerSku: string | null
  /** What one of the platform's own codes has cost. */
  costTryKurus: number | null
  /** The staff are notified when only this many codes are left. */
  lowStockThreshold: number
  availableFrom: number | null
  availableUntil: number | null
  minAge: number
  gameId: Snowflake | null
  amountLabel: string | null
  /** The drawing that represents it. */
  art: string | null
  /** The address of an uploaded picture, which takes the drawing's place. */
  picture: string | null
}

/** Codes that came in together. */
export interface CodeBatch {
  id: Snowflake
  createdAt: number
  actorId: Snowflake | null
  added: number
  duplicates: number
  invalid: number
  codes: ReadonlySet<string>
  voided: number
}

type DrawnFields = 'poster' | 'banner' | 'logoUrl' | 'chips'

export interface ShopGame extends Omit<MarketGame, DrawnFields> {
  /** Null for those that the staff have added. */
  art: string | null
  /** Addresses of uploaded pictures, which take the drawings' place. */
  pictures: Record<'logo' | 'poster' | 'banner', string | null>
  isFeatured: boolean
  enabled: boolean
  position: number
}

export interface ShopSlide extends Omit<MarketSlide, 'image' | 'to'> {
  art: string | null
  picture: string | null
  targetType: MarketSlideKind
  targetId: Snowflake | null
  startsAt: number | null
  endsAt: number | null
  position: number
  enabled: boolean
}

export interface OrderState {
  id: Snowflake
  userId: Snowflake
  itemId: Snowflake
  status: OrderStatus
  /** When it came to this status. */
  since: number
  method: 'zel' | 'try'
  totalZel: number | null
  totalTryKurus: number | null
  termsVersion: string | null
  /** The ZEL that paid for it, which comes back when it fails. */
  paid: Parcel[]
  /** For orders in lira: the payment provider and its numbers. */
  payment: { provider: string | null; ref: string | null; txn: string | null; refundRef: string | null } | null
  /** Part of the payment page's address: everybody who knows it may answer there, once. */
  paymentToken: string | null
  failureReason: string | null
  invoiceStatus: MarketOrder['invoiceStatus']
  deliveries: { id: Snowflake; code: string; viewed: boolean }[]
  createdAt: number
}

type PersonalFields = 'progress' | 'claims' | 'visitStartedAt' | 'blocked' | 'endsAt'

export interface QuestState extends Omit<Quest, PersonalFields> {
  startsAt: number
  endsAt: number
  budgetZel: number
  spentZel: number
  /** Rewards paid. */
  paidClaims: number
  /** When the budget no longer covered a reward. */
  closedAt: number | null
  minAge: number
  minAccountAgeDays: number
  enabled: boolean
}

export interface QuestCourse {
  progress: number
  claims: number
  visitStartedAt: number | null
}

/** What one person has, and how far they are. */
export interface Purse {
  wallet: Wallet
  /** Cosmetics. */
  owned: Set<Snowflake>
  worn: Map<CosmeticType, Snowflake>
  quests: Map<Snowflake, QuestCourse>
  /** Orders by the key that their request carried. */
  orderKeys: Map<string, Snowflake>
  /** Active minutes in voice rooms by day, as `2026-10-23`. */
  voiceMinutes: Map<string, number>
  /** The latest expiry date that a reminder has announced. */
  remindedOf: number
  /** What was rewarded and must not be rewarded again. */
  rewarded: Set<string>
  lastMinuteAt: number
}

export interface Award {
  at: number
  userId: Snowflake
  ruleCode: EarnRuleCode
  /** What was rewarded, if it is rewarded only once. */
  about?: string
  /** What the rule asked for, and what was paid. */
  demand: number
  granted: number
}

export interface Newcomer {
  inviterId: Snowflake
  activeDays: Set<string>
  /** What the one who invited them earned by it. */
  reward?: WalletEntry
}

export interface RiskFlagState {
  id: Snowflake
  userId: Snowflake
  severity: RiskFlag['severity']
  kind: string
  createdAt: number
  resolved: { at: number; by: Snowflake; text: string } | null
}

export class EconomyState {
  constructor(private readonly newId: (at: number) => Snowflake) {}

  /** In the order in which the shop shows them. */
  readonly items = new Map<Snowflake, ShopItem>()
  readonly games = new Map<Snowflake, ShopGame>()
  readonly slides = new Map<Snowflake, ShopSlide>()
  /** What the provider of codes sells, with its prices of today. */
  products: ProviderProduct[] = []
  /** Oldest first. */
  readonly orders = new Map<Snowflake, OrderState>()
  readonly quests = new Map<Snowflake, QuestState>()
  readonly purses = new Map<Snowflake, Purse>()
  /** Since when people have been in the room of an event, by event. */
  readonly attendance = new Map<Snowflake, Map<Snowflake, number>>()
  /** Who came by an invite as a new account, and the days on which they were there. */
  readonly newcomers = new Map<Snowflake, Newcomer>()
  readonly rules: Record<EarnRuleCode, RuleState> = structuredClone(EARN_RULES)
  /** Whenever a rule found that somebody had earned something; oldest first. */
  readonly awards: Award[] = []
  /** Oldest first. */
  readonly riskFlags = new Map<Snowflake, RiskFlagState>()
  /** Makes the payment provider refuse refunds, as a real one may. */
  refusesRefunds = false
  /** Rules pay this share of their amounts; less than all while the month's budget is short. */
  rewardPercent = 100

  purseOf(userId: Snowflake): Purse {
    const known = this.purses.get(userId)
    if (known) return known
    const purse: Purse = {
      wallet: new Wallet(this.newId),
      owned: new Set(),
      worn: new Map(),
      quests: new Map(),
      orderKeys: new Map(),
      voiceMinutes: new Map(),
      remindedOf: 0,
      rewarded: new Set(),
      lastMinuteAt: 0,
    }
    this.purses.set(userId, purse)
    return purse
  }
}
