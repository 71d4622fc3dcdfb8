/** Quests: somebody's progress, the reasons against the reward, and the reward itself. */
import { DAY_MS } from '@kelva/contract/durations'
import type { Quest, QuestBlockReason } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import { ageInYears } from '@kelva/contract/validators'
import type { Platform } from '../platform'
import { Refusal, unknown } from '../refusals'
import type { Account } from '../state'
import { isOpenTo } from './availability'
import type { Reward } from './earning'
import type { QuestCourse, QuestState } from './state'

/** How long somebody has to look at a sponsor's page. */
const VISIT_MS = 30_000

/**
 * The reason travels in the details, in the same words that `view` uses for `blocked`.
 */
const blockedFor = (reason: QuestBlockReason) =>
  new Refusal(409, 'MARKET_BLOCKED', 'Görev şu an tamamlanamıyor.', { details: { reason } })

/**
 * Progress and claims are kept per person in their purse; what a quest has paid out is kept on the
 * quest. `progress`, `complete` and `returned` only bring somebody to the goal, and nothing is
 * paid until `claim`. Views, claims and visits all ask `blockOf`, so they agree on what stands in
 * the way.
 */
export class Quests {
  constructor(private readonly platform: Platform) {}

  private get state() {
    return this.platform.world.economy
  }

  /**
   * Stores a new course on the first look. Callers can therefore change the returned object
   * directly, without putting it back.
   */
  private courseOf(quest: QuestState, userId: Snowflake): QuestCourse {
    const { quests } = this.state.purseOf(userId)
    const course = quests.get(quest.id) ?? { progress: 0, claims: 0, visitStartedAt: null }
    quests.set(quest.id, course)
    return course
  }

  find(questId: Snowflake, account: Account): QuestState {
    const quest = this.state.quests.get(questId)
    // A quest that is switched off or not meant for this account is refused just like an unknown
    // one.
    if (!quest?.enabled || !this.isFor(quest, account)) throw unknown('QUEST')
    return quest
  }

  /** Sponsors do not reach people under age. */
  private isFor({ minAge, source }: QuestState, { birthDate }: Account): boolean {
    if (source === 'SPONSOR' && !this.platform.world.staff.setting('economy').sponsorQuestsEnabled) return false
    // Without a birth date the age is 0, which leaves only quests with no minimum age.
    const age = birthDate ? ageInYears(birthDate.year, birthDate.month, new Date(this.platform.now())) : 0
    return age >= minAge
  }

  listFor(account: Account): Quest[] {
    const now = this.platform.now()
    return [...this.state.quests.values()]
      .filter((quest) => quest.enabled && quest.endsAt > now && this.isFor(quest, account))
      .map((quest) => this.view(quest, account))
  }

  view(quest: QuestState, account: Account): Quest {
    const { id, title, description, rewardZel, source, sponsorName, goalType, goalValue, perUserLimit, linkUrl } = quest
    const { progress, claims, visitStartedAt } = this.courseOf(quest, account.user.id)
    const reason = this.blockOf(quest, account)
    return {
      id,
      title,
      description,
      rewardZel,
      source,
      sponsorName,
      goalType,
      goalValue,
      perUserLimit,
      linkUrl,
      progress,
      claims,
      endsAt: this.platform.world.iso(quest.endsAt),
      visitStartedAt: visitStartedAt === null ? null : this.platform.world.iso(visitStartedAt),
      blocked: reason && { reason },
    }
  }

  /**
   * Returns the first reason that applies, so the order matters: `incomplete` also says that the
   * limit has not been reached and the quest is running. `requireOpenVisit` relies on that.
   */
  private blockOf(quest: QuestState, account: Account): QuestBlockReason | null {
    const { progress, claims } = this.courseOf(quest, account.user.id)
    const now = this.platform.now()
    if (claims >= quest.perUserLimit) return 'limit'
    if (quest.startsAt > now) return 'not-started'
    if (quest.endsAt <= now) return 'ended'
    if (progress < quest.goalValue) return 'incomplete'
    // The rest must cover a whole reward: with a budget of 100 and 80 spent, a reward of 25 is
    // blocked.
    if (quest.budgetZel - quest.spentZel < quest.rewardZel) return 'budget'
    const opensAt = Date.parse(account.user.createdAt ?? '') + quest.minAccountAgeDays * DAY_MS
    if (opensAt > now) return 'account-age'
    return isOpenTo(this.platform.world, account) ? null : 'paused'
  }

  /** Somebody has done one more of what these quests ask for. */
  progress(userId: Snowflake, goalType: string) {
    const now = this.platform.now()
    for (const quest of this.state.quests.values()) {
      if (!quest.enabled || quest.goalType !== goalType || quest.startsAt > now || quest.endsAt <= now) continue
      const course = this.courseOf(quest, userId)
      // Stops at the goal and carries nothing over: at 60 of 60, further steps are lost until the
      // reward is claimed and a new round begins.
      if (course.claims < quest.perUserLimit) course.progress = Math.min(quest.goalValue, course.progress + 1)
    }
  }

  /** Completes a quest whose goal only a person can check. */
  complete(quest: QuestState, userId: Snowflake) {
    // Lifts only the `incomplete` block; the person still has to claim the reward, and the other
    // reasons still apply.
    this.courseOf(quest, userId).progress = quest.goalValue
  }

  /**
   * Checks everything again, then books the claim on both the course and the quest before it asks
   * for the reward. The result is whatever `reward` returns, which may be null.
   */
  claim(quest: QuestState, account: Account): Reward | null {
    const reason = this.blockOf(quest, account)
    if (reason) throw blockedFor(reason)
    const course = this.courseOf(quest, account.user.id)
    course.claims += 1
    quest.paidClaims += 1
    quest.spentZel += quest.rewardZel
    // With a budget of 100 and a reward of 40, the second claim leaves 20, and the quest is marked
    // as closed at that moment.
    if (quest.budgetZel - quest.spentZel < quest.rewardZel) quest.closedAt = this.platform.now()
    // After the last allowed claim the quest stays complete; before that, the next round begins.
    if (course.claims < quest.perUserLimit) Object.assign(course, { progress: 0, visitStartedAt: null })
    // The count has already gone up, so each round has its own mark: the first claim of quest 7
    // gives `7:1`, the second `7:2`.
    const about = `${quest.id}:${course.claims}`
    return this.platform.economy.earning.reward(account.user.id, 'quest_completed', { about, amount: quest.rewardZel })
  }

  // ── Pages of sponsors ───────────────────────────────────────────────────────────────────────────────────────────

  visit(quest: QuestState, account: Account) {
    const course = this.requireOpenVisit(quest, account)
    // Keeps the first time: opening the page again does not start the wait anew.
    course.visitStartedAt ??= this.platform.now()
  }

  returned(quest: QuestState, account: Account) {
    const course = this.requireOpenVisit(quest, account)
    if (course.visitStartedAt === null) throw blockedFor('incomplete')
    // Coming back after 20 seconds is too soon; after exactly 30 it counts.
    if (this.platform.now() - course.visitStartedAt < VISIT_MS) throw blockedFor('too-soon')
    course.progress = quest.goalValue
  }

  private requireOpenVisit(quest: QuestState, account: Account): QuestCourse {
    const reason = this.blockOf(quest, account)
    // `incomplete` is the normal state of a visit and lets it through. `closed` is the answer when
    // there is no link and no other reason.
    if (!quest.linkUrl || (reason && reason !== 'incomplete')) throw blockedFor(reason ?? 'closed')
    return this.courseOf(quest, account.user.id)
  }
}
