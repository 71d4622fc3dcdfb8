/** The sample people's earnings, purchases and worn items. */
import { DAY_MS } from '@kelva/contract/durations'
import { type EarnRuleCode, MARKET_TERMS_VERSION } from '@kelva/contract/market'
import type { World } from '../state'
import { configOf } from './earningRules'
import { paymentNumbers } from './orders'
import { itemBySku } from './sampleShop'
import { wear } from './wardrobe'

/** Each with how many days ago it was. */
type Step =
  | [ago: number, earned: EarnRuleCode, amount?: number]
  | [ago: number, given: 'gift', amount: number, endsInDays: number]
  /** What was earned last is taken back. */
  | [ago: number, taken: 'clawback']
  | [ago: number, bought: 'buy', sku: string]

/**
 * Steps by username, oldest first. The order matters, since each purchase is paid from what the
 * steps before it left in the wallet, and a clawback takes the latest earning: for deniz, the 30
 * ZEL from the day before.
 */
const STORIES: Record<string, Step[]> = {
  deniz: [
    [75, 'community_milestone_50'],
    [70, 'event_hosted'],
    [64, 'buy', 'film_gecesi'],
    [58, 'invite_activated'],
    [51, 'quest_completed', 150],
    [44, 'streak_7'],
    [40, 'buy', 'name_violet'],
    [33, 'event_hosted'],
    [26, 'quest_completed', 370],
    [19, 'buy', 'kiyi_ligi_100'],
    [12, 'buy', 'son_fener_250'],
    [12, 'quest_completed', 30],
    [11, 'clawback'],
    [10, 'gift', 45, 12],
    [9, 'quest_completed', 250],
    [8, 'streak_7'],
    [6, 'event_hosted'],
    [5, 'message_appreciated'],
    [4, 'voice_active_daily'],
    [3, 'voice_active_daily'],
    [3, 'voice_active_hour_bonus'],
    [2, 'invite_activated'],
    [2, 'voice_active_daily'],
    [1, 'message_appreciated'],
    [1, 'voice_active_daily'],
  ],
  ece: [
    [80, 'community_milestone_50'],
    [78, 'quest_completed', 900],
    [76, 'buy', 'film_gecesi'],
    [75, 'buy', 'name_rose'],
    [60, 'quest_completed', 400],
    [59, 'buy', 'frame_ember'],
    [50, 'quest_completed', 400],
    [48, 'buy', 'effect_sparkle'],
    [20, 'event_hosted'],
    [2, 'voice_active_daily'],
    [1, 'voice_active_daily'],
  ],
  mert: [
    [10, 'quest_completed', 460],
    [9, 'buy', 'kupa_avcisi'],
  ],
}

/** What the checks against cheating have found. */
const RISKS = [
  [21, 'can', 'HIGH', 'same_device_invite', 'Kardeşiyle aynı bilgisayarı kullanıyor, sorun yok.'],
  [6, 'mert', 'MEDIUM', 'same_device_voice', null],
  [2, 'baran', 'LOW', 'same_device_voice', null],
] as const

/** Nobody does everything at the same minute of the day. */
const APART_MS = 37 * 60_000

/**
 * Every item here is one that ece buys in her story above.
 */
const WORN: Record<string, string[]> = { ece: ['name_rose', 'frame_ember', 'effect_sparkle', 'film_gecesi'] }

/**
 * Plays each story forward on the person's real wallet, so balances, holds and expiry follow from
 * the steps instead of being written down. Needs the accounts, the rules and the sample shop to be
 * there already.
 */
export function fillPurses(world: World, start: number) {
  const { economy } = world
  const settings = world.staff.setting('economy')
  for (const [username, steps] of Object.entries(STORIES)) {
    const account = world.accountByName(username)
    if (!account) throw new Error(`no account ${username}`)
    const { wallet } = economy.purseOf(account.user.id)
    for (const [index, [ago, what, detail, endsInDays]] of steps.entries()) {
      // Later steps are moved back less, which keeps two steps of the same day in order and all of
      // them before `start`. In mert's story of two steps, the first lies 10 days and 74 minutes
      // back, the second 9 days and 37 minutes.
      const at = start - ago * DAY_MS - (steps.length - index) * APART_MS
      // Brings the wallet up to the time of this step before anything is added or taken.
      wallet.settle(at)
      if (what === 'buy') buy(world, account.user.id, String(detail), at)
      else if (what === 'clawback') wallet.takeBack(wallet.entries.findLast(({ type }) => type === 'EARN')!, at)
      else if (what === 'gift') {
        // A gift's end is counted from `start`, not from the day it was given: deniz got hers 10
        // days ago, and it ends 12 days from `start`.
        wallet.add('ADMIN_ADJUST', { amount: Number(detail), expiresAt: start + Number(endsInDays) * DAY_MS }, at)
      } else {
        const { holdDays } = configOf(world, what)
        // A rule without hold days gives null, so nothing is held back.
        const heldUntil = holdDays ? at + holdDays * DAY_MS : null
        // The amount in the story wins; without one, the rule's own amount is used.
        const amount = Number(detail ?? economy.rules[what].amount)
        const parcel = { amount, expiresAt: at + settings.lotExpiryDays * DAY_MS }
        wallet.add('EARN', parcel, at, { ruleCode: what, heldUntil })
        // The wallet knows nothing of awards, so this is written beside it; the staff's overview
        // counts rewards from this list.
        economy.awards.push({ at, userId: account.user.id, ruleCode: what, demand: amount, granted: amount })
      }
    }
    // Covers the time between the last step and `start`.
    wallet.settle(start)
    for (const sku of WORN[username] ?? []) wear(world, account, itemBySku(world, sku).id, true)
  }
}

/** The staff have reviewed one of the earlier ones. */
export function noticeRisks(world: World, start: number) {
  const asli = world.accountByName('asli')?.user.id
  for (const [ago, username, severity, kind, outcome] of RISKS) {
    const at = start - ago * DAY_MS
    const [id, userId] = [world.newId(at), world.accountByName(username)?.user.id ?? '']
    // Only a flag with an outcome is resolved, one day after it was raised. The `HIGH` one of can
    // therefore no longer counts towards the risk score, while those of mert and baran stay open.
    const resolved = outcome && asli ? { at: at + DAY_MS, by: asli, text: outcome } : null
    world.economy.riskFlags.set(id, { id, userId, severity, kind, createdAt: at, resolved })
  }
}

/** Buys cosmetics with ZEL, and codes with lira. */
function buy(world: World, userId: string, sku: string, at: number) {
  // Writes a finished order directly, without the checks, waiting times and notices of `Orders`,
  // because the purchase lies in the past.
  const { economy } = world
  const item = itemBySku(world, sku)
  const { wallet, owned } = economy.purseOf(userId)
  const isCode = item.kind === 'EPIN'
  // Codes cost no ZEL and get an empty list, which still passes the check below. That check is for
  // a story that spends more than the wallet holds.
  const paid = isCode ? [] : wallet.take('SPEND', item.priceZel ?? 0, at)
  if (!paid) throw new Error(`${sku} is too dear`)
  if (!isCode) owned.add(item.id)
  const id = world.newId(at)
  economy.orders.set(id, {
    id,
    userId,
    itemId: item.id,
    status: 'FULFILLED',
    since: at,
    method: isCode ? 'try' : 'zel',
    totalZel: isCode ? null : item.priceZel,
    totalTryKurus: isCode ? item.priceTryKurus : null,
    termsVersion: isCode ? MARKET_TERMS_VERSION : null,
    paid,
    payment: isCode ? { provider: 'paytr', ...paymentNumbers(id), refundRef: null } : null,
    paymentToken: null,
    failureReason: null,
    invoiceStatus: isCode ? 'ISSUED' : 'N_A',
    deliveries: isCode ? [{ id: world.newId(at), code: item.codes.shift() ?? '', viewed: true }] : [],
    createdAt: at,
  })
}
