/** Newcomers who came by somebody's invite: when they stay, the one who invited them is rewarded. */
import type { Snowflake } from '../../../apps/web/src/core/records'
import type { Platform } from '../platform'
import type { Account } from '../state'
import { DAY_MS, dayOf } from './calendar'
import { EARN_RULES } from './earningRules'

export class Invitations {
  constructor(private readonly platform: Platform) {}

  /** Only the first invite of a new account counts. */
  accepted(inviterId: Snowflake, account: Account) {
    const { newcomers } = this.platform.world.economy
    if (newcomers.has(account.user.id) || this.isSettled(account)) return
    newcomers.set(account.user.id, { inviterId, activeDays: new Set() })
  }

  private isSettled({ user }: Account): boolean {
    const { windowDays = 0 } = EARN_RULES.invite_activated.config
    return this.platform.now() - Date.parse(user.createdAt ?? '') >= windowDays * DAY_MS
  }

  keepTime() {
    const { newcomers } = this.platform.world.economy
    const { inviteRequiresPhone } = this.platform.world.staff.setting('economy')
    const { activeDays: needed = 0 } = EARN_RULES.invite_activated.config
    for (const [userId, { inviterId, activeDays }] of newcomers) {
      const account = this.platform.world.accounts.get(userId)
      if (!account || activeDays.size >= needed || this.isSettled(account)) continue
      // A confirmed number tells newcomers from second accounts.
      if ((account.phone || !inviteRequiresPhone) && this.platform.gateway.isConnected(userId))
        activeDays.add(dayOf(this.platform.now()))
      if (activeDays.size < needed) continue
      this.platform.economy.earning.reward(inviterId, 'invite_activated', { about: userId })
      this.platform.economy.quests.progress(inviterId, 'INVITE_ACTIVATED')
    }
  }
}
