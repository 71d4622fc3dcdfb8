/** Whether somebody may buy something now, and the reason if not. */
import { DAY_MS } from '@kelva/contract/durations'
import type { ItemBlock, OrderStatus } from '@kelva/contract/market'
import { ageInYears } from '@kelva/contract/validators'
import { isServed } from '../staff/integrations'
import { platformConfig } from '../staff/settings'
import type { Account, World } from '../state'
import { periodStart } from './calendar'
import { isRisky } from './risk'
import type { OrderState, Purse, ShopItem } from './state'

/** These orders have their code still to come. */
const ON_THEIR_WAY: ReadonlySet<OrderStatus> = new Set([
  'PAYMENT_PENDING',
  'PAID',
  'ZEL_RESERVED',
  'MANUAL_REVIEW',
  'FULFILLING',
])
const GIVEN_UP: ReadonlySet<OrderStatus> = new Set(['FAILED', 'REFUNDED', 'CANCELLED'])

/** Whether somebody sees the economy at all. */
export function isOpenTo(world: World, { user }: Account): boolean {
  const { audience } = platformConfig(world).economy
  return audience === 'everyone' || (audience === 'staff' && Boolean(user.staffRole))
}

/** Whether codes for games can be bought, for lira and for ZEL. */
export function sellsCodes(world: World): Record<'try' | 'zel', boolean> {
  const { epinTryEnabled, zelRedeemEpinEnabled } = world.staff.setting('economy')
  return { try: epinTryEnabled && isServed(world, 'PAYMENT'), zel: zelRedeemEpinEnabled }
}

export interface Buyer {
  account: Account
  purse: Purse
}

/** What the provider delivers for it. */
export const productOf = ({ economy }: World, { providerSku }: ShopItem) =>
  economy.products.find(({ sku }) => sku === providerSku)

/** Whether the market shows it at all. */
export const isShown = ({ economy }: World, { enabled, paused, gameId }: ShopItem): boolean =>
  enabled && !paused && (gameId === null || (economy.games.get(gameId)?.enabled ?? false))

/** How many codes are left to sell; those that people already wait for do not count. */
export function stockLeft(world: World, item: ShopItem): number | null {
  if (item.kind === 'COSMETIC') return item.stock
  if (item.providerSku) return productOf(world, item)?.stock ?? null
  const awaited = [...world.economy.orders.values()].filter(
    ({ itemId, status }) => itemId === item.id && ON_THEIR_WAY.has(status),
  )
  return Math.max(0, item.codes.length - awaited.length)
}

function saleBlock(world: World, item: ShopItem, { account }: Buyer): ItemBlock | null {
  const { availableFrom, availableUntil, minAge } = item
  const now = world.now()
  if (!world.staff.setting('economy').marketEnabled || !isOpenTo(world, account) || !isShown(world, item)) {
    return { reason: 'unavailable' }
  }
  if (availableFrom && availableFrom > now) return { reason: 'not-yet', at: world.iso(availableFrom) }
  if (availableUntil && availableUntil <= now) return { reason: 'ended' }
  if (stockLeft(world, item) === 0) return { reason: 'stock' }
  const { birthDate } = account
  const age = birthDate ? ageInYears(birthDate.year, birthDate.month, new Date(now)) : 0
  return age < minAge ? { reason: 'age' } : null
}

const ordersOf = (world: World, { account }: Buyer, method: OrderState['method'], since: number) =>
  [...world.economy.orders.values()].filter(
    (order) => order.userId === account.user.id && order.method === method && order.createdAt >= since,
  )

/** Codes cost real money, so they close for ZEL before the month's rewards have used up their budget. */
function isBudgetUsed({ economy, staff, now }: World): boolean {
  const { monthlyRewardBudgetTry, zelReferenceValueKurus, zelEpinBudgetLockPercent } = staff.setting('economy')
  const since = periodStart('MONTH', now())
  const granted = economy.awards.reduce((sum, award) => sum + (award.at >= since ? award.granted : 0), 0)
  return granted > 0 && granted * zelReferenceValueKurus >= monthlyRewardBudgetTry * zelEpinBudgetLockPercent
}

function codeForZelBlock(world: World, price: number, buyer: Buyer): ItemBlock | null {
  const { account } = buyer
  const { epinMinAccountAgeDays, epinRedeemMonthlyCap, zelEpinRequiresPhone } = world.staff.setting('economy')
  if (!sellsCodes(world).zel) return { reason: 'epin-soon' }
  if (isBudgetUsed(world)) return { reason: 'budget-lock' }
  if (isRisky(world, account.user.id)) return { reason: 'risk' }
  if (!account.emailVerified) return { reason: 'email' }
  if (zelEpinRequiresPhone && !account.phone) return { reason: 'phone' }
  const opensAt = Date.parse(account.user.createdAt ?? '') + epinMinAccountAgeDays * DAY_MS
  if (opensAt > world.now()) return { reason: 'account-age', at: world.iso(opensAt) }
  const spent = ordersOf(world, buyer, 'zel', periodStart('MONTH', world.now()))
    .filter(({ itemId, status }) => world.economy.items.get(itemId)?.kind === 'EPIN' && !GIVEN_UP.has(status))
    .reduce((total, { totalZel }) => total + (totalZel ?? 0), 0)
  const over = spent + price - epinRedeemMonthlyCap
  return over > 0 ? { reason: 'monthly-cap', missing: over } : null
}

export function zelBlock(world: World, item: ShopItem, buyer: Buyer): ItemBlock | null {
  const { purse } = buyer
  if (purse.owned.has(item.id)) return { reason: 'owned' }
  if (item.priceZel === null) return { reason: 'no-zel-price' }
  const block =
    saleBlock(world, item, buyer) ?? (item.kind === 'EPIN' ? codeForZelBlock(world, item.priceZel, buyer) : null)
  if (block) return block
  const missing = item.priceZel - purse.wallet.balance
  return missing > 0 ? { reason: 'balance', missing } : null
}

export function liraBlock(world: World, item: ShopItem, buyer: Buyer): ItemBlock | null {
  if (item.kind !== 'EPIN' || item.priceTryKurus === null) return { reason: 'no-try-price' }
  const { tryOrderMaxKurus, tryOrderDailyLimit } = world.staff.setting('economy')
  if (!sellsCodes(world).try) return { reason: 'epin-soon' }
  const block = saleBlock(world, item, buyer)
  if (block) return block
  if (!buyer.account.emailVerified) return { reason: 'email' }
  if (!buyer.account.ageCheck) return { reason: 'age-verification' }
  if (item.priceTryKurus > tryOrderMaxKurus) return { reason: 'order-max' }
  const today = ordersOf(world, buyer, 'try', periodStart('DAY', world.now()))
  return today.length >= tryOrderDailyLimit ? { reason: 'daily-limit' } : null
}
