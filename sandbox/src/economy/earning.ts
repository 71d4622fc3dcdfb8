/** Pays for what people do, by the rules and within their limits. */
import type { EarnRuleCode, EarnSummary } from '../../../apps/web/src/core/domain/market'
import type { Snowflake } from '../../../apps/web/src/core/records'
import type { Platform } from '../platform'
import type { EventState, MessageState } from '../state'
import { isOpenTo } from './availability'
import { DAY_MS, dayOf, periodStart } from './calendar'
import { capsOf, configOf, EARN_RULES, timesEarned } from './earningRules'

const MINUTE_MS = 60_000
/** Heartbeats come once a minute and whenever somebody joins a room, which makes no minute longer. */
const MINUTE_AT_LEAST_MS = 55_000

export interface Reward {
  amount: number
  /** Not to be spent yet. */
  held: boolean
}

interface Occasion {
  /** Pays only once for the same. */
  about?: string
  amount?: number
}

export class Earning {
  constructor(private readonly platform: Platform) {}

  private get world() {
    return this.platform.world
  }

  private get settings() {
    return this.world.staff.setting('economy')
  }

  /** Rules pay this share of their amounts; nothing in a month without a budget. */
  private get percent(): number {
    const { monthlyRewardBudgetTry, multiplierCeilingPercent } = this.settings
    return monthlyRewardBudgetTry ? Math.min(this.world.economy.rewardPercent, multiplierCeilingPercent) : 0
  }

  /** What a rule would pay somebody now, within its limits. */
  offer(userId: Snowflake, code: EarnRuleCode, { about, amount = this.amountOf(code) }: Occasion = {}): number {
    const { wallet, rewarded } = this.world.economy.purseOf(userId)
    const { period, maxPerPeriod, isRoutine } = EARN_RULES[code]
    const now = this.platform.now()
    if (!isOpenTo(this.world, this.platform.account(userId)) || rewarded.has(`${code}:${about}`)) return 0
    if (period !== 'ONCE_PER_ENTITY' && timesEarned(wallet, code, now) >= maxPerPeriod) return 0
    const { daily, weekly } = capsOf(wallet, this.settings, now)
    return isRoutine ? Math.max(0, Math.min(amount, daily.cap - daily.used, weekly.cap - weekly.used)) : amount
  }

  reward(userId: Snowflake, code: EarnRuleCode, occasion: Occasion = {}): Reward | null {
    const paid = this.offer(userId, code, occasion)
    if (!paid) return null
    const { wallet, rewarded } = this.world.economy.purseOf(userId)
    const { holdDays = 0 } = configOf(code, this.settings)
    const now = this.platform.now()
    if (occasion.about) rewarded.add(`${code}:${occasion.about}`)
    const heldUntil = holdDays ? now + holdDays * DAY_MS : null
    wallet.add('EARN', { amount: paid, expiresAt: now + this.settings.lotExpiryDays * DAY_MS }, now, {
      ruleCode: code,
      heldUntil,
    })
    // Whoever claims a quest hears of it by the answer.
    this.platform.economy.walletChanged(
      userId,
      code === 'quest_completed' ? undefined : { amount: paid, ruleCode: code },
    )
    return { amount: paid, held: heldUntil !== null }
  }

  private amountOf(code: EarnRuleCode): number {
    return Math.floor((EARN_RULES[code].amount * this.percent) / 100)
  }

  summary(userId: Snowflake): EarnSummary {
    const { economy } = this.world
    const { wallet, voiceMinutes } = economy.purseOf(userId)
    const now = this.platform.now()
    return {
      multiplierPercent: this.percent,
      caps: capsOf(wallet, this.settings, now),
      rules: Object.entries(EARN_RULES).map(([key, { amount: baseAmount, period, maxPerPeriod }]) => {
        const code = key as EarnRuleCode
        const progress = { count: timesEarned(wallet, code, now) }
        const amount = this.amountOf(code)
        const config = configOf(code, this.settings)
        return { code, amount, baseAmount, period, maxPerPeriod, maxAmountPerPeriod: null, config, progress }
      }),
      voiceMinutesToday: voiceMinutes.get(dayOf(now)) ?? 0,
    }
  }

  // ── Voice ───────────────────────────────────────────────────────────────────────────────────────────────────────

  /** Counts a minute for whoever is really there, in company. */
  heartbeat(userId: Snowflake, { input, speaking }: Record<string, unknown>) {
    const place = this.world.voice.get(userId)
    const community = this.world.communities.get(place?.communityId ?? '')
    if (!place || !community || place.channelId === community.afkChannelId) return
    if (this.settings.mode === 'off' || !(input === true || (speaking === true && !place.selfDeaf))) return
    if (!this.peopleIn(place.channelId).some((other) => other !== userId)) return
    const purse = this.world.economy.purseOf(userId)
    const now = this.platform.now()
    if (Math.abs(now - purse.lastMinuteAt) < MINUTE_AT_LEAST_MS) return
    purse.lastMinuteAt = now
    const today = dayOf(now)
    const minutes = (purse.voiceMinutes.get(today) ?? 0) + 1
    purse.voiceMinutes.set(today, minutes)
    this.platform.economy.quests.progress(userId, 'VOICE_MINUTES')
    if (minutes < minutesOf('voice_active_daily')) return
    this.reward(userId, 'voice_active_daily')
    const isStreak = Array.from({ length: EARN_RULES.streak_7.config.days ?? 0 }, (_, day) => dayOf(now - day * DAY_MS))
      .map((day) => purse.voiceMinutes.get(day) ?? 0)
      .every((count) => count >= minutesOf('voice_active_daily'))
    if (isStreak) this.reward(userId, 'streak_7')
    if (minutes < minutesOf('voice_active_hour_bonus')) return
    if (place.selfVideo || this.hasWrittenToday(userId)) this.reward(userId, 'voice_active_hour_bonus')
  }

  private peopleIn(channelId: Snowflake): Snowflake[] {
    return [...this.world.voice.values()].filter((one) => one.channelId === channelId).map(({ userId }) => userId)
  }

  private hasWrittenToday(userId: Snowflake): boolean {
    const midnight = periodStart('DAY', this.platform.now())
    const isOwn = ({ authorId, createdAt }: MessageState) => authorId === userId && Date.parse(createdAt) >= midnight
    return [...this.world.messages.values()].some((messages) => messages.some(isOwn))
  }

  // ── Messages and events ─────────────────────────────────────────────────────────────────────────────────────────

  reacted({ id, authorId, reactions }: MessageState, communityId: Snowflake | null) {
    if (!authorId || !communityId) return
    const reactors = new Set([...reactions.values()].flat().filter((userId) => userId !== authorId))
    const needed = EARN_RULES.message_appreciated.config.reactors ?? 0
    if (reactors.size >= needed) this.reward(authorId, 'message_appreciated', { about: id })
  }

  /** Looks who is in the rooms of running events. */
  keepTime() {
    for (const event of this.world.events.values()) {
      if (event.status === 'ACTIVE' && event.channelId) this.watch(event, event.channelId)
    }
  }

  private watch({ id, creatorId }: EventState, channelId: Snowflake) {
    const { attendance } = this.world.economy
    const { quests } = this.platform.economy
    const now = this.platform.now()
    const guests = this.peopleIn(channelId).filter((userId) => userId !== creatorId)
    const known = attendance.get(id) ?? new Map<Snowflake, number>()
    attendance.set(id, known)
    if (guests.length && !known.size) quests.progress(creatorId, 'HOST_EVENT')
    for (const userId of guests) {
      if (known.has(userId)) continue
      known.set(userId, now)
      quests.progress(userId, 'JOIN_EVENT')
    }
    const stayMs = minutesOf('event_hosted') * MINUTE_MS
    const staying = guests.filter((userId) => now - (known.get(userId) ?? now) >= stayMs)
    const { participants = 0 } = EARN_RULES.event_hosted.config
    if (staying.length >= participants) this.reward(creatorId, 'event_hosted', { about: id })
  }
}

const minutesOf = (code: EarnRuleCode) => EARN_RULES[code].config.minutes ?? 0
