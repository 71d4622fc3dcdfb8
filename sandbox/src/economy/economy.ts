/** ZEL and what it buys: what happens by itself, and how people hear of it. */
import type { EarnRuleCode } from '../../../apps/web/src/core/domain/market'
import type { Snowflake } from '../../../apps/web/src/core/records'
import type { Platform } from '../platform'
import { DAY_MS } from './calendar'
import { Earning } from './earning'
import { LOT_DAYS } from './earningRules'
import { Orders } from './orders'
import { Quests } from './quests'
import { itemBySku, newCode } from './sampleShop'

export class Economy {
  readonly orders: Orders
  readonly earning: Earning
  readonly quests: Quests

  constructor(private readonly platform: Platform) {
    this.orders = new Orders(platform)
    this.earning = new Earning(platform)
    this.quests = new Quests(platform)
    platform.watchClock(() => this.keepTime())
  }

  /** Tells all of somebody's devices what they have now, and by what they earned it. */
  walletChanged(userId: Snowflake, earned?: { amount: number; ruleCode: EarnRuleCode }) {
    const { balance, pending } = this.platform.world.economy.purseOf(userId).wallet
    this.platform.toUser(userId, 'WALLET_UPDATE', { balance, pending, earned })
  }

  /** Corrects what somebody can spend. */
  setBalance(userId: Snowflake, balance: number) {
    const { wallet } = this.platform.world.economy.purseOf(userId)
    const now = this.platform.now()
    const change = balance - wallet.balance
    if (change > 0) wallet.add('ADMIN_ADJUST', { amount: change, expiresAt: now + LOT_DAYS * DAY_MS }, now)
    if (change < 0) wallet.take('ADMIN_ADJUST', -change, now)
    if (change) this.walletChanged(userId)
  }

  setStock(sku: string, count: number | null) {
    const item = itemBySku(this.platform.world, sku)
    if (item.kind === 'COSMETIC') item.stock = count
    else item.codes = Array.from({ length: count ?? 0 }, (_, index) => item.codes[index] ?? newCode())
  }

  private keepTime() {
    const now = this.platform.now()
    for (const [userId, { wallet }] of this.platform.world.economy.purses) {
      if (wallet.settle(now)) this.walletChanged(userId)
    }
    this.orders.keepTime()
    this.earning.keepTime()
  }
}
