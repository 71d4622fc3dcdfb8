/** The records of the market as the platform's staff see them. */
import { DAY_MS } from '@kelva/contract/durations'
import type { LocalizedText } from '@kelva/contract/localizedText'
import type { MarketItemIcon, QuestGoalType } from '@kelva/contract/staff/choices'
import type {
  EpinStock,
  StaffEpinGame,
  StaffMarketItem,
  StaffMarketOrder,
  StaffQuest,
  StorefrontSlide,
} from '@kelva/contract/staff/market'
import type { BothLanguages } from '@kelva/contract/staff/settings'
import type { Platform } from '../platform'
import type { World } from '../state'
import { userView } from '../views'
import { productOf } from './availability'
import { riskOf } from './risk'
import type { OrderState, QuestState, ShopGame, ShopItem, ShopSlide } from './state'
import { leftOf } from './stock'
import { gamePictures, isLive, itemPicture, slidePicture } from './views'

/**
 * Staff records carry both languages as plain strings, so a missing text or a missing translation
 * becomes an empty string instead of null.
 */
const both = (text: LocalizedText | null): BothLanguages => ({ tr: text?.tr ?? '', en: text?.en ?? '' })
const isoOr = (world: World, at: number | null) => (at === null ? null : world.iso(at))

/**
 * Orders in these states do not count as sold. Every other status does, so an order waiting in
 * `MANUAL_REVIEW` already counts.
 */
const GONE: ReadonlySet<OrderState['status']> = new Set(['FAILED', 'REFUNDED', 'CANCELLED', 'PAYMENT_PENDING'])
export const soldOf = ({ economy }: World, { id }: Pick<ShopItem, 'id'>): number =>
  [...economy.orders.values()].filter(({ itemId, status }) => itemId === id && !GONE.has(status)).length

/**
 * An EPIN with a `providerSku` gets its codes from the provider as they are sold, so its `codes`
 * list says nothing about stock. `staffItemView` and `staffGameView` ask this first; without it
 * such an item would look sold out.
 */
export const isOwnStock = ({ kind, providerSku }: ShopItem): boolean => kind === 'EPIN' && !providerSku

/**
 * For a provider's item the cost comes from the provider's product, and is null when there is
 * none; otherwise it is the item's own figure. `stock` adds the sold ones back to what the item
 * holds: 7 with 3 sold shows 10. It stays null for unlimited cosmetics and for EPINs, whose own
 * codes are counted in `available`.
 */
export function staffItemView(world: World, item: ShopItem): StaffMarketItem {
  const sold = soldOf(world, item)
  const isOut = isOwnStock(item) && item.codes.length === 0
  // A stored pause wins. Without one, an item whose own codes have run out is reported as paused
  // from the moment of this call; nothing is written to the item, so the pause disappears as soon
  // as codes are imported.
  const paused = item.paused ?? (isOut ? { at: world.now(), reason: 'out-of-stock' as const } : null)
  return {
    id: item.id,
    sku: item.sku,
    kind: item.kind,
    cosmeticType: item.cosmeticType,
    asset: { icon: item.icon as MarketItemIcon | null, variant: item.variant },
    name: both(item.name),
    description: both(item.description),
    priceZel: item.priceZel,
    oldPriceZel: item.oldPriceZel,
    priceTryKurus: item.priceTryKurus,
    oldPriceTryKurus: item.oldPriceTryKurus,
    costTryKurus: item.providerSku ? (productOf(world, item)?.costTryKurus ?? null) : item.costTryKurus,
    badges: item.badges,
    amountLabel: item.amountLabel,
    image: itemPicture(item),
    stock: item.kind === 'COSMETIC' && item.stock !== null ? item.stock + sold : null,
    sold,
    available: isOwnStock(item) ? item.codes.length : null,
    lowStockThreshold: item.lowStockThreshold,
    enabled: item.enabled,
    featured: item.isFeatured,
    position: item.position,
    availableFrom: isoOr(world, item.availableFrom),
    availableUntil: isoOr(world, item.availableUntil),
    minAge: item.minAge,
    gameId: item.gameId,
    providerSku: item.providerSku,
    autoDisabledAt: isoOr(world, paused?.at ?? null),
    disabledReason: paused?.reason ?? null,
  }
}

/**
 * `packages` counts every item of the game, disabled ones included, while `available` and
 * `lowStock` look only at those with codes of the platform's own. The threshold itself is already
 * low: 5 codes left with a threshold of 5 counts.
 */
export function staffGameView(world: World, game: ShopGame): StaffEpinGame {
  const packages = [...world.economy.items.values()].filter(({ gameId }) => gameId === game.id)
  const own = packages.filter(isOwnStock)
  return {
    id: game.id,
    slug: game.slug,
    name: both(game.name),
    tagline: both(game.tagline),
    description: both(game.description),
    platformNote: both(game.platformNote),
    howTo: both(game.howTo),
    ...gamePictures(game),
    featured: game.isFeatured,
    enabled: game.enabled,
    position: game.position,
    packages: packages.length,
    available: own.reduce((total, { codes }) => total + codes.length, 0),
    lowStock: own.filter(({ codes, lowStockThreshold }) => codes.length <= lowStockThreshold).length,
  }
}

export function stockView({ world, staff }: Platform, item: ShopItem): EpinStock {
  // Deliveries are counted whatever became of their order, unlike in `soldOf`: a refunded order
  // with two codes still adds 2 here.
  const delivered = [...world.economy.orders.values()].filter(({ itemId }) => itemId === item.id)
  // The `codes` of each batch are dropped before the rest is spread, so the staff get counts and
  // not the codes themselves. `index` must point into `item.batches` in its stored order, which is
  // why reversing to newest first comes last; it turns the mapped copy and leaves the item's own
  // list alone.
  return {
    available: item.codes.length,
    delivered: delivered.reduce((total, { deliveries }) => total + deliveries.length, 0),
    voided: item.batches.reduce((total, { voided }) => total + voided, 0),
    lowStockThreshold: item.lowStockThreshold,
    imports: item.batches
      .map(({ codes: _, actorId, createdAt, ...batch }, index) => ({
        ...batch,
        actor: staff.person(actorId),
        createdAt: world.iso(createdAt),
        available: leftOf(item, item.batches[index]!),
      }))
      .reverse(),
  }
}

export function staffSlideView(world: World, slide: ShopSlide): StorefrontSlide {
  const { id, title, subtitle, cta, targetType, targetId, position, enabled } = slide
  // Ids are looked up among the games or the items, depending on the type. A target that is null
  // or not found there leaves `targetName` null, and the slide is still listed.
  const target = targetType === 'GAME' ? world.economy.games : world.economy.items
  return {
    id,
    image: slidePicture(slide),
    title: both(title),
    subtitle: both(subtitle),
    cta: both(cta),
    targetType,
    targetId,
    targetName: targetId && target.has(targetId) ? both(target.get(targetId)!.name) : null,
    startsAt: isoOr(world, slide.startsAt),
    endsAt: isoOr(world, slide.endsAt),
    position,
    enabled,
    live: isLive(slide, world.now()),
  }
}

/**
 * The start and end of a quest are always set, so they are converted directly, while `closedAt`
 * stays null until the budget has closed it. `claims` is the number of rewards paid to everybody,
 * not one person's claims.
 */
export const staffQuestView = (world: World, quest: QuestState): StaffQuest => ({
  id: quest.id,
  source: quest.source,
  sponsorName: quest.sponsorName,
  title: both(quest.title),
  description: both(quest.description),
  linkUrl: quest.linkUrl,
  goalType: quest.goalType as QuestGoalType,
  goalValue: quest.goalValue,
  rewardZel: quest.rewardZel,
  budgetZel: quest.budgetZel,
  spentZel: quest.spentZel,
  claims: quest.paidClaims,
  startsAt: world.iso(quest.startsAt),
  endsAt: world.iso(quest.endsAt),
  closedAt: isoOr(world, quest.closedAt),
  perUserLimit: quest.perUserLimit,
  minAge: quest.minAge,
  minAccountAgeDays: quest.minAccountAgeDays,
  enabled: quest.enabled,
})

export function staffOrderView(world: World, order: OrderState): StaffMarketOrder {
  const { id, userId, itemId, totalZel, totalTryKurus, status, failureReason, deliveries, createdAt } = order
  const item = world.economy.items.get(itemId)
  // An item that is no longer in the shop leaves `items` empty. `codesViewed` is null without
  // deliveries, because `every` would be true for an empty list; with two codes of which one was
  // viewed it is false. The risk signals are gathered only for orders in `MANUAL_REVIEW`.
  return {
    id,
    user: userView(world, userId),
    items: item ? [{ item: { name: both(item.name) } }] : [],
    totalZel,
    totalTryKurus,
    status,
    failureReason,
    codesViewed: deliveries.length ? deliveries.every(({ viewed }) => viewed) : null,
    review: status === 'MANUAL_REVIEW' ? signalsOf(world, order) : null,
    createdAt: world.iso(createdAt),
  }
}

function signalsOf(world: World, { userId }: OrderState): StaffMarketOrder['review'] {
  // Chosen by person, payment in ZEL and at least one delivered code; the status of the order
  // plays no part.
  const earlier = [...world.economy.orders.values()].filter(
    (order) => order.userId === userId && order.method === 'zel' && order.deliveries.length > 0,
  )
  // An unknown account gives NaN here, which falls back to now and so to an age of 0 days. Ages
  // are rounded down: 47 hours make 1 day.
  const since = Date.parse(world.accounts.get(userId)?.user.createdAt ?? '') || world.now()
  return {
    riskScore: riskOf(world, userId).score,
    accountAgeDays: Math.floor((world.now() - since) / DAY_MS),
    fulfilledZelEpins: earlier.length,
  }
}
