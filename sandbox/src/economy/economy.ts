/** ZEL and what it buys: the automatic changes, and the events about them. */
import { DAY_MS } from '@kelva/contract/durations'
import type { EarnRuleCode } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { Earning } from './earning'
import { Invitations } from './invitations'
import { Orders } from './orders'
import { Quests } from './quests'
import { isRisky } from './risk'
import { itemBySku, newCode } from './sampleShop'
import type { Purse } from './state'
import type { WalletEntry } from './wallet'

/** People are notified this long before some of their ZEL expires. */
const REMINDER_MS = 7 * DAY_MS

export class Economy {
  readonly orders: Orders
  readonly earning: Earning
  readonly quests: Quests
  readonly invitations: Invitations

  constructor(private readonly platform: Platform) {
    this.orders = new Orders(platform)
    this.earning = new Earning(platform)
    this.quests = new Quests(platform)
    this.invitations = new Invitations(platform)
    // Comes last, because keepTime uses all that is set above.
    platform.watchClock(() => this.keepTime())
  }

  /** Sends the new balance to all of somebody's devices, with the reason of an earning. */
  walletChanged(userId: Snowflake, earned?: { amount: number; ruleCode: EarnRuleCode }) {
    const { balance, pending } = this.platform.world.economy.purseOf(userId).wallet
    this.platform.toUser(userId, 'WALLET_UPDATE', { balance, pending, earned })
  }

  /** Takes back what somebody earned, and tells them. */
  takeBack(userId: Snowflake, entry: WalletEntry, kind: 'invite' | 'staff', reason: string | null = null) {
    // Has to come before walletChanged, which reads the balance from the wallet.
    this.platform.world.economy.purseOf(userId).wallet.takeBack(entry, this.platform.now(), reason)
    this.walletChanged(userId)
    // Adds both parts, so a reward still held, 0 + 100, is announced as 100.
    const extra = { kind, amount: entry.amount + entry.pendingAmount }
    this.platform.notify(userId, { type: 'ZEL_CLAWBACK', tab: 'system', extra })
  }

  /** Corrects what somebody can spend. */
  setBalance(userId: Snowflake, balance: number) {
    const { wallet } = this.platform.world.economy.purseOf(userId)
    const now = this.platform.now()
    // From 380 to 500, 120 are added with a full term of their own; from 500 to 380, 120 are
    // taken. With no difference there is neither an entry nor an event.
    const change = balance - wallet.balance
    const { lotExpiryDays } = this.platform.world.staff.setting('economy')
    if (change > 0) wallet.add('ADMIN_ADJUST', { amount: change, expiresAt: now + lotExpiryDays * DAY_MS }, now)
    if (change < 0) wallet.take('ADMIN_ADJUST', -change, now)
    if (change) this.walletChanged(userId)
  }

  /**
   * A cosmetic just stores the number. For codes the list itself is the stock: going from 3 to 5
   * keeps the three and makes two new ones, going to 1 keeps the first, and null empties it.
   */
  setStock(sku: string, count: number | null) {
    const item = itemBySku(this.platform.world, sku)
    if (item.kind === 'COSMETIC') item.stock = count
    else item.codes = Array.from({ length: count ?? 0 }, (_, index) => item.codes[index] ?? newCode())
  }

  private keepTime() {
    const now = this.platform.now()
    for (const [userId, purse] of this.platform.world.economy.purses) {
      // Settles before reminding, so the reminder looks at what is left once due changes are made.
      // Devices hear of it only if something changed.
      if (purse.wallet.settle(now, !isRisky(this.platform.world, userId))) this.walletChanged(userId)
      this.remind(userId, purse)
    }
    this.orders.keepTime()
    this.earning.keepTime()
    this.invitations.keepTime()
  }

  private remind(userId: Snowflake, purse: Purse) {
    const { expiring } = purse.wallet
    // remindedOf holds the latest expiry already announced. This runs at each move of the clock,
    // so without it the same reminder would be sent again and again; a later expiry still gets its
    // own.
    if (!expiring || expiring.expiresAt <= purse.remindedOf) return
    if (expiring.expiresAt - this.platform.now() > REMINDER_MS) return
    purse.remindedOf = expiring.expiresAt
    const extra = { amount: expiring.amount, expiresAt: this.platform.world.iso(expiring.expiresAt) }
    this.platform.notify(userId, { type: 'ZEL_EXPIRING', tab: 'system', extra })
  }
}
