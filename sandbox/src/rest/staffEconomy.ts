/** ZEL from behind its counter: the books, the rules, and single wallets. */
import { DAY_MS } from '@kelva/contract/durations'
import type { EarnRuleCode } from '@kelva/contract/market'
import {
  RewardRuleInput,
  RiskFlagsQuery,
  RiskResolveRequest,
  WalletAdjustInput,
} from '@kelva/contract/staff/commerceRequests'
import type { RiskFlag } from '@kelva/contract/staff/economy'
import { ReasonRequest } from '@kelva/contract/staff/requests'
import { REWARD_RULE_BOUNDS } from '@kelva/contract/staff/settings'
import { periodStart } from '../economy/calendar'
import { economyOverview, rulesView, staffWalletView } from '../economy/overview'
import type { RiskFlagState } from '../economy/state'
import { body, type Family, newestPage, param, query } from '../http'
import { conflict, forbidden, invalid, Refusal } from '../refusals'
import type { Account } from '../state'

/**
 * Builds a new Refusal at each call, so callers write throw NOT_FOUND(). The rule, flag, account
 * and entry lookups share it and answer alike.
 */
const NOT_FOUND = () => new Refusal(404, 'NOT_FOUND', 'Bulunamadı.')

/**
 * Each route names its permission before it reads anything else: economy.view for the views,
 * economy.manage for rules and risk flags, economy.adjust for moving ZEL. The account that
 * staff.enter or staff.change returns is the one written to the log as the actor.
 */
export const staffEconomy: Family = (app, platform) => {
  const { staff } = platform
  // A function rather than a constant, so a handler reads the economy that platform.world holds at
  // that moment, not the one present when the routes were registered.
  const state = () => platform.world.economy

  app.get('/staff/economy/overview', (c) => {
    const viewer = staff.enter(c, 'economy.view')
    return c.json(economyOverview(platform, viewer.settings.locale))
  })

  // ── Rules ───────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/economy/rules', (c) => {
    staff.enter(c, 'economy.view')
    return c.json({ rules: rulesView(platform) })
  })

  app.patch('/staff/economy/rules/:code', async (c) => {
    const actor = staff.change(c, 'economy.manage')
    const code = param(c, 'code')
    // Looks at own keys alone, so an inherited name such as toString is not taken for a rule. The
    // casts to EarnRuleCode further down rest on this check.
    if (!Object.hasOwn(state().rules, code)) throw NOT_FOUND()
    const { reason, enabled, ...values } = await body(c, RewardRuleInput)
    const bounds = REWARD_RULE_BOUNDS[code as EarnRuleCode]
    for (const [field, value] of Object.entries(values.config)) {
      // A field without bounds of its own must merely not be negative. Both ends are allowed: with
      // [1, 50], 1 and 50 pass and 51 is refused. The loop runs before the rule is touched, so one
      // bad field leaves the whole rule as it was.
      const [min, max] = bounds[field] ?? [0, Number.POSITIVE_INFINITY]
      if (value < min || value > max) throw invalid(`Değer ${min} ile ${max} arasında olmalı.`, `config.${field}`)
    }
    // Called once before the assignment and once after it, which gives the log its old and new
    // values.
    const view = () => rulesView(platform).find((rule) => rule.code === code)
    const old = view()
    // Changes the stored rule in place. The merge is shallow, so config is replaced as a whole and
    // a field left out of the request is not carried over. The request says enabled, while the
    // state keeps the opposite, isOff.
    Object.assign(state().rules[code as EarnRuleCode], {
      ...values,
      isOff: !enabled,
      updated: { by: actor.user.id, at: platform.now() },
    })
    staff.log(
      actor,
      'ECONOMY_RULE_UPDATE',
      { type: 'ECONOMY_RULE', id: code, label: code },
      { reason, old, new: view() },
    )
    return c.body(null, 204)
  })

  // ── Risk ────────────────────────────────────────────────────────────────────────────────────────────────────────

  const riskView = ({ userId, createdAt, resolved, ...flag }: RiskFlagState): RiskFlag => ({
    ...flag,
    user: staff.person(userId),
    createdAt: platform.world.iso(createdAt),
    resolvedAt: resolved && platform.world.iso(resolved.at),
    resolvedBy: resolved && staff.person(resolved.by),
    resolution: resolved?.text ?? null,
  })

  app.get('/staff/economy/risk', (c) => {
    staff.enter(c, 'economy.view')
    const { filter, userId, before, limit } = query(c, RiskFlagsQuery)
    // For 'open' the comparison keeps flags without a resolution; for the remaining filter value
    // both sides are false on a resolved flag, so those are kept. Filtering comes before paging,
    // so limit counts matching flags.
    const found = [...state().riskFlags.values()].filter(
      (flag) => (filter === 'all' || (filter === 'open') === !flag.resolved) && (!userId || flag.userId === userId),
    )
    const { items: flags, next } = newestPage(found, { before, limit }, riskView)
    return c.json({ flags, next })
  })

  app.post('/staff/economy/risk/:id/resolve', async (c) => {
    const actor = staff.change(c, 'economy.manage')
    const flag = state().riskFlags.get(param(c, 'id'))
    if (!flag) throw NOT_FOUND()
    const { resolution } = await body(c, RiskResolveRequest)
    // Keeps the first decision from being overwritten. It stands after the await on the body, and
    // nothing is awaited between it and the write, so two requests at once can't both pass.
    if (flag.resolved) throw conflict('Bu kayıt zaten çözülmüş.')
    flag.resolved = { at: platform.now(), by: actor.user.id, text: resolution }
    staff.log(actor, 'RISK_FLAG_RESOLVE', { type: 'RISK_FLAG', id: flag.id, label: flag.kind }, { reason: resolution })
    return c.body(null, 204)
  })

  // ── Wallets ─────────────────────────────────────────────────────────────────────────────────────────────────────

  const accountOf = (userId: string): Account => {
    const account = platform.world.accounts.get(userId)
    if (!account) throw NOT_FOUND()
    return account
  }
  const targetOf = ({ user }: Account) => ({ type: 'WALLET', id: user.id, label: user.displayName }) as const
  // Compares the objects themselves, not their ids, so both must be the very account object held
  // in the world.
  const refuseOwn = (actor: Account, account: Account) => {
    if (actor === account) throw forbidden('Kendi cüzdanında işlem yapamazsın.', 'CONFLICT_OF_INTEREST')
  }

  app.get('/staff/economy/wallets/:userId', (c) => {
    staff.enter(c, 'economy.view')
    return c.json(staffWalletView(platform, accountOf(param(c, 'userId')).user.id))
  })

  /** How much one of the staff has moved by hand today, in either direction. */
  const adjustedToday = (actor: Account) => {
    // The sum reads back what adjust logs: it depends on the action 'ZEL_ADJUST' and on the detail
    // named amount. Amounts count by size, so +300 and -200 make 500. Clawbacks are logged under
    // another action and don't count.
    const midnight = periodStart('DAY', platform.now())
    return platform.world.staff.audit
      .filter(
        ({ action, actorId, createdAt }) =>
          action === 'ZEL_ADJUST' && actorId === actor.user.id && Date.parse(createdAt) >= midnight,
      )
      .reduce((sum, { details }) => sum + Math.abs(Number(details.amount)), 0)
  }

  // Shared by the direct path and the held one. The clock and the expiry setting are read here, so
  // a held credit gets its lifetime from the moment it is carried out, not from the request.
  const adjust = (actor: Account, account: Account, amount: number, reason: string) => {
    const { wallet } = state().purseOf(account.user.id)
    const now = platform.now()
    const { lotExpiryDays } = platform.world.staff.setting('economy')
    // A credit becomes a lot that expires lotExpiryDays from now. deduct takes a positive number,
    // hence the sign change: -250 becomes deduct(250).
    if (amount > 0) wallet.add('ADMIN_ADJUST', { amount, expiresAt: now + lotExpiryDays * DAY_MS }, now, { reason })
    else wallet.deduct(-amount, now, reason)
    staff.log(actor, 'ZEL_ADJUST', targetOf(account), { reason, amount })
    platform.economy.walletChanged(account.user.id)
    // Credits end here; the notice below is for deductions.
    if (amount > 0) return
    const extra = { kind: 'adjust', amount: -amount }
    platform.notify(account.user.id, { type: 'ZEL_CLAWBACK', tab: 'system', extra })
  }

  app.post('/staff/economy/wallets/:userId/adjust', async (c) => {
    const actor = staff.change(c, 'economy.adjust')
    const account = accountOf(param(c, 'userId'))
    const { amount, reason } = await body(c, WalletAdjustInput)
    refuseOwn(actor, account)
    const { adjustTwoPersonAbove } = platform.world.staff.setting('economy')
    const size = Math.abs(amount)
    // The day's total including this request decides, so splitting a large sum doesn't get round
    // the limit. With a limit of 1000 and 700 already moved, -400 makes 1100 and is held, while
    // -300 makes exactly 1000 and goes through.
    if (Math.max(size, adjustedToday(actor) + size) <= adjustTwoPersonAbove) {
      adjust(actor, account, amount, reason)
      return c.json({})
    }
    // Nothing has moved yet at this point. The closure keeps the first actor, so the log entry it
    // writes names the one who asked.
    const carryOut = () => adjust(actor, account, amount, reason)
    return c.json(
      staff.hold(actor, { action: 'ZEL_ADJUST', target: targetOf(account), payload: { amount }, reason, carryOut }),
    )
  })

  app.post('/staff/economy/entries/:entryId/clawback', async (c) => {
    const actor = staff.change(c, 'economy.adjust')
    const entryId = param(c, 'entryId')
    // An entry id says nothing of its owner, so the wallets are searched one by one. Each element
    // is a pair of user id and purse.
    const owner = [...state().purses].find(([, { wallet }]) => wallet.entries.some(({ id }) => id === entryId))
    if (!owner) throw NOT_FOUND()
    const [userId, { wallet }] = owner
    const account = accountOf(userId)
    const { reason } = await body(c, ReasonRequest)
    refuseOwn(actor, account)
    // The search above matched this id in this same wallet, hence the assertion.
    const entry = wallet.entries.find(({ id }) => id === entryId)!
    // Only earnings can be taken back, and only once: another entry whose takenBack names this id
    // marks it as done.
    if (entry.type !== 'EARN' || wallet.entries.some(({ takenBack }) => takenBack === entryId)) {
      throw conflict('Bu kayıt geri alınamaz.')
    }
    // Read before takeBack is handed the same entry, so the log has the sum as it stood. ZEL still
    // pending counts too: 80 plus 20 pending is logged as 100.
    const amount = entry.amount + entry.pendingAmount
    platform.economy.takeBack(userId, entry, 'staff', reason)
    staff.log(actor, 'ZEL_CLAWBACK', targetOf(account), { reason, amount, entryId })
    return c.body(null, 204)
  })
}
