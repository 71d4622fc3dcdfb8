/** Pays for what people do, by the rules and within their limits. */
import { DAY_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { EarnRuleCode, EarnSummary } from '@kelva/contract/market'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import type { EventState, MessageState } from '../state'
import { isOpenTo } from './availability'
import { dayOf, periodStart } from './calendar'
import { capsOf, configOf, earnedBy } from './earningRules'
import { isRisky } from './risk'

/** Heartbeats come once a minute, and also when somebody joins a room; those that come too early do not count. */
const MINUTE_AT_LEAST_MS = 55_000

export interface Reward {
  amount: number
  /** Not to be spent yet. */
  held: boolean
}

interface Occasion {
  /** What the reward is for, if it is paid only once for the same thing. */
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

  private get rules() {
    return this.world.economy.rules
  }

  /** Rules pay this share of their amounts; nothing in a month without a budget. */
  get percent(): number {
    const { monthlyRewardBudgetTry, multiplierCeilingPercent } = this.settings
    return monthlyRewardBudgetTry ? Math.min(this.world.economy.rewardPercent, multiplierCeilingPercent) : 0
  }

  /** What a rule would pay somebody now, within its limits. */
  offer(userId: Snowflake, code: EarnRuleCode, occasion: Occasion = {}): number {
    if (!isOpenTo(this.world, this.platform.account(userId))) return 0
    return this.withinLimits(userId, code, { amount: this.amountOf(code), ...occasion })
  }

  private withinLimits(userId: Snowflake, code: EarnRuleCode, { about, amount = 0 }: Occasion): number {
    const { wallet, rewarded } = this.world.economy.purseOf(userId)
    const { period, maxPerPeriod, maxAmountPerPeriod, isRoutine, isOff } = this.rules[code]
    if (isOff || rewarded.has(`${code}:${about}`)) return 0
    const earned = earnedBy(this.world, code, wallet)
    if (period !== 'ONCE_PER_ENTITY' && earned.times >= maxPerPeriod) return 0
    const { daily, weekly } = capsOf(this.world, wallet)
    const limits = [
      ...(maxAmountPerPeriod == null ? [] : [maxAmountPerPeriod - earned.amount]),
      ...(isRoutine ? [daily.cap - daily.used, weekly.cap - weekly.used] : []),
    ]
    return Math.max(0, Math.min(amount, ...limits))
  }

  reward(userId: Snowflake, code: EarnRuleCode, occasion: Occasion = {}): Reward | null {
    const paid = this.offer(userId, code, occasion)
    this.note(userId, code, occasion, paid)
    if (!paid) return null
    const { wallet, rewarded } = this.world.economy.purseOf(userId)
    const { holdDays = 0 } = configOf(this.world, code)
    const now = this.platform.now()
    if (occasion.about) rewarded.add(`${code}:${occasion.about}`)
    const heldUntil = holdDays || isRisky(this.world, userId) ? now + holdDays * DAY_MS : null
    wallet.add('EARN', { amount: paid, expiresAt: now + this.settings.lotExpiryDays * DAY_MS }, now, {
      ruleCode: code,
      heldUntil,
    })
    // A person who claims a quest gets the reward from the answer.
    this.platform.economy.walletChanged(
      userId,
      code === 'quest_completed' ? undefined : { amount: paid, ruleCode: code },
    )
    return { amount: paid, held: heldUntil !== null }
  }

  /** Records what the rule would have paid without a budget, also while nobody is paid at all. */
  private note(userId: Snowflake, ruleCode: EarnRuleCode, { about, amount }: Occasion, granted: number) {
    if (this.settings.mode === 'off') return
    const now = this.platform.now()
    const demand = this.withinLimits(userId, ruleCode, { about, amount: amount ?? this.rules[ruleCode].amount })
    const since = periodStart(this.rules[ruleCode].period, now)
    const isKnown = this.world.economy.awards.some(
      (award) => award.userId === userId && award.ruleCode === ruleCode && award.about === about && award.at >= since,
    )
    if (granted || (demand && !isKnown)) {
      this.world.economy.awards.push({ at: now, userId, ruleCode, about, demand, granted })
    }
  }

  private minutesOf(code: EarnRuleCode): number {
    return this.rules[code].config.minutes ?? 0
  }

  private amountOf(code: EarnRuleCode): number {
    return Math.floor((this.rules[code].amount * this.percent) / 100)
  }

  summary(userId: Snowflake): EarnSummary {
    const { economy } = this.world
    const { wallet, voiceMinutes } = economy.purseOf(userId)
    const now = this.platform.now()
    return {
      multiplierPercent: this.percent,
      caps: capsOf(this.world, wallet),
      rules: Object.entries(this.rules).flatMap(([key, rule]) => {
        if (rule.isOff) return []
        const { amount: baseAmount, period, maxPerPeriod, maxAmountPerPeriod = null } = rule
        const code = key as EarnRuleCode
        const progress = { count: earnedBy(this.world, code, wallet).times }
        const amount = this.amountOf(code)
        const config = configOf(this.world, code)
        return [{ code, amount, baseAmount, period, maxPerPeriod, maxAmountPerPeriod, config, progress }]
      }),
      voiceMinutesToday: voiceMinutes.get(dayOf(now)) ?? 0,
    }
  }

  // ── Voice ───────────────────────────────────────────────────────────────────────────────────────────────────────

  /** Counts a minute for people who are really active, and not alone. */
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
    if (minutes < this.minutesOf('voice_active_daily')) return
    this.reward(userId, 'voice_active_daily')
    const isStreak = Array.from({ length: this.rules.streak_7.config.days ?? 0 }, (_, day) => dayOf(now - day * DAY_MS))
      .map((day) => purse.voiceMinutes.get(day) ?? 0)
      .every((count) => count >= this.minutesOf('voice_active_daily'))
    if (isStreak) this.reward(userId, 'streak_7')
    if (minutes < this.minutesOf('voice_active_hour_bonus')) return
    const needsProof = this.rules.voice_active_hour_bonus.config.minTrustedMinutes !== 0
    if (!needsProof || place.selfVideo || this.hasWrittenToday(userId)) this.reward(userId, 'voice_active_hour_bonus')
  }

  private isOldEnough(since: IsoTime | undefined, days: number): boolean {
    return days === 0 || this.platform.now() - Date.parse(since ?? '') >= days * DAY_MS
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
    const { config } = this.rules.message_appreciated
    const { reactors: needed = 0, reactorAccountAgeDays = 0, reactorMemberDays = 0, minCommunityMembers = 0 } = config
    const members = this.world.communities.get(communityId)?.members
    const counts = (userId: Snowflake) =>
      userId !== authorId &&
      this.isOldEnough(this.platform.account(userId).user.createdAt, reactorAccountAgeDays) &&
      this.isOldEnough(members?.get(userId)?.joinedAt, reactorMemberDays)
    const reactors = new Set([...reactions.values()].flat().filter(counts))
    if (reactors.size >= needed && (members?.size ?? 0) >= minCommunityMembers)
      this.reward(authorId, 'message_appreciated', { about: id })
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
    const stayMs = this.minutesOf('event_hosted') * MINUTE_MS
    const { participants = 0, participantAccountAgeDays = 0 } = this.rules.event_hosted.config
    const staying = guests.filter(
      (userId) =>
        now - (known.get(userId) ?? now) >= stayMs &&
        this.isOldEnough(this.platform.account(userId).user.createdAt, participantAccountAgeDays),
    )
    if (staying.length >= participants) this.reward(creatorId, 'event_hosted', { about: id })
  }
}
