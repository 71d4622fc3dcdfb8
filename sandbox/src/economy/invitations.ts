/** Newcomers who came by somebody's invite: when they stay, the one who invited them is rewarded. */
import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import type { Account } from '../state'
import { dayOf } from './calendar'
import type { Newcomer } from './state'

/**
 * Keeps one entry for each invited account in the economy's `newcomers` map, which `accepted`
 * fills and `keepTime` walks. Each pass first looks at whether an earlier reward has to go back,
 * then notes today for newcomers who are connected. The pass that adds the last needed day pays
 * the inviter and moves their quests on. Entries stay in the map afterwards, because the check for
 * a ban still needs the remembered reward.
 */
export class Invitations {
  constructor(private readonly platform: Platform) {}

  /** Only the first invite of a new account counts. */
  accepted(inviterId: Snowflake, account: Account) {
    const { newcomers } = this.platform.world.economy
    if (newcomers.has(account.user.id) || this.isSettled(account)) return
    newcomers.set(account.user.id, { inviterId, activeDays: new Set() })
  }

  private isSettled({ user }: Account): boolean {
    // With a window of 30 days, an account counts as settled from exactly 30 days after its
    // creation.
    const { windowDays = 0 } = this.platform.world.economy.rules.invite_activated.config
    return this.platform.now() - Date.parse(user.createdAt ?? '') >= windowDays * DAY_MS
  }

  /** Takes the reward back if the newcomer is banned for good soon afterwards. */
  private takeBackFor({ suspension }: Account, newcomer: Newcomer) {
    const { reward, inviterId } = newcomer
    const { clawbackDays = 0 } = this.platform.world.economy.rules.invite_activated.config
    if (!reward || !suspension || suspension.until !== null) return
    // Forgotten before the days are compared, so each reward is judged once, whatever the outcome.
    newcomer.reward = undefined
    if (Date.parse(suspension.since) - Date.parse(reward.createdAt) > clawbackDays * DAY_MS) return
    this.platform.economy.takeBack(inviterId, reward, 'invite')
  }

  keepTime() {
    const { newcomers } = this.platform.world.economy
    const { inviteRequiresPhone } = this.platform.world.staff.setting('economy')
    const { activeDays: needed = 0 } = this.platform.world.economy.rules.invite_activated.config
    for (const [userId, newcomer] of newcomers) {
      const { inviterId, activeDays } = newcomer
      const account = this.platform.world.accounts.get(userId)
      if (account) this.takeBackFor(account, newcomer)
      // Also keeps the reward to one attempt: with 3 days needed, the pass that adds the third day
      // goes on to pay, and the next one finds 3 and stops here.
      if (!account || activeDays.size >= needed || this.isSettled(account)) continue
      // A confirmed number tells newcomers from second accounts.
      if ((account.phone || !inviteRequiresPhone) && this.platform.gateway.isConnected(userId))
        activeDays.add(dayOf(this.platform.now()))
      if (activeDays.size < needed) continue
      if (this.platform.economy.earning.reward(inviterId, 'invite_activated', { about: userId })) {
        // Must be read straight after the reward, while its entry is still the last one in the
        // wallet.
        newcomer.reward = this.platform.world.economy.purseOf(inviterId).wallet.entries.at(-1)
      }
      this.platform.economy.quests.progress(inviterId, 'INVITE_ACTIVATED')
    }
  }
}
