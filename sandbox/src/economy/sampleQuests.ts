/** Quests of the sample world, and how far its people are with them. */
import { DAY_MS } from '@kelva/contract/durations'
import type { LocalizedText } from '@kelva/contract/localizedText'
import type { World } from '../state'
import type { QuestCourse, QuestState } from './state'

/**
 * Describes the sample quests in short form and turns them into full quests in the world.
 * `openQuests` fills in common defaults, lets each plan override them through `more`, and then
 * writes the given courses into people's purses. Claims in those courses are also booked on the
 * quest, so its spending agrees with what people have already received.
 */
interface QuestPlan {
  title: LocalizedText
  description: LocalizedText
  goal: [type: string, value: number]
  reward: number
  days: number
  more?: Partial<QuestState>
  /** The progress of the people in the sample world. */
  courses?: Record<string, Partial<QuestCourse>>
}

/**
 * The courses show different stages. In the last quest, both deniz and ece have reached 10 of 10
 * minutes, but deniz has used the single claim, while ece's reward is still to be claimed.
 */
const QUESTS: QuestPlan[] = [
  {
    title: { tr: 'Bir etkinliğe uğra', en: 'Drop in on an event' },
    description: {
      tr: 'Topluluklarından birinin etkinliğine katıl; dinlemek de sayılır.',
      en: 'Join an event of one of your communities; listening counts too.',
    },
    goal: ['JOIN_EVENT', 1],
    reward: 60,
    days: 6,
    courses: { deniz: { progress: 1 } },
  },
  {
    title: { tr: 'Akşam sohbeti', en: 'An evening of talk' },
    description: { tr: 'Ses odalarında toplam bir saat geçir.', en: 'Spend an hour in voice rooms altogether.' },
    goal: ['VOICE_MINUTES', 60],
    reward: 40,
    days: 13,
    more: { perUserLimit: 3 },
    courses: { deniz: { progress: 38, claims: 1 }, ece: { progress: 12 } },
  },
  {
    title: { tr: 'Kahvenin yolculuğu', en: 'The journey of coffee' },
    description: {
      tr: 'Sponsorun sayfasına göz at, sonra buraya dön.',
      en: 'Have a look at the sponsor’s page, then come back here.',
    },
    goal: ['LINK_CLICK_AND_RETURN', 1],
    reward: 25,
    days: 20,
    // An address that belongs to nobody and shows a plain page.
    more: { source: 'SPONSOR', sponsorName: 'Kıyı Kahve', linkUrl: 'https://example.com/', minAge: 18 },
  },
  {
    title: { tr: 'Ev sahibi sensin', en: 'You are the host' },
    description: { tr: 'Bir etkinlik düzenle ve en az bir konuk ağırla.', en: 'Host an event and welcome a guest.' },
    goal: ['HOST_EVENT', 1],
    reward: 120,
    days: 27,
  },
  {
    title: { tr: 'Üç arkadaş getir', en: 'Bring three friends' },
    description: {
      tr: 'Davet ettiğin üç kişi KELVA’da etkin olsun.',
      en: 'Three people you invited become active on KELVA.',
    },
    goal: ['INVITE_ACTIVATED', 3],
    reward: 300,
    days: 41,
    courses: { deniz: { progress: 1 } },
  },
  {
    title: { tr: 'Topluluğunu tanıt', en: 'Present your community' },
    description: {
      tr: 'Topluluğunu anlatan kısa bir yazı hazırla; ekip okuyup onaylar.',
      en: 'Write a short text about your community; the team reads and approves it.',
    },
    goal: ['MANUAL_VERIFY', 1],
    reward: 200,
    days: 34,
  },
  {
    title: { tr: 'İlk tanışma', en: 'First steps' },
    description: { tr: 'Bir ses odasında ilk on dakikan.', en: 'Your first ten minutes in a voice room.' },
    goal: ['VOICE_MINUTES', 10],
    reward: 20,
    days: 9,
    courses: { deniz: { progress: 10, claims: 1 }, ece: { progress: 10 } },
  },
]

/**
 * The same for every quest here, as none of the plans overrides it. At a reward of 60 it covers
 * 833 claims.
 */
const BUDGET_ZEL = 50_000

/**
 * Needs the accounts to exist, because courses are given by username. Quests begin a day before
 * `start`, so they are already running when the world opens, and `days` counts from `start`, not
 * from that beginning.
 */
export function openQuests(world: World, start: number) {
  for (const { title, description, goal, reward, days, more, courses = {} } of QUESTS) {
    const quest: QuestState = {
      id: world.newId(start),
      title,
      description,
      rewardZel: reward,
      source: 'PLATFORM',
      sponsorName: null,
      goalType: goal[0],
      goalValue: goal[1],
      perUserLimit: 1,
      linkUrl: null,
      startsAt: start - DAY_MS,
      endsAt: start + days * DAY_MS,
      budgetZel: BUDGET_ZEL,
      spentZel: 0,
      paidClaims: 0,
      closedAt: null,
      minAge: 0,
      minAccountAgeDays: 0,
      enabled: true,
      ...more,
    }
    // Stored under the final id, which is also the key of the courses below; `Quests` looks them
    // up by it.
    world.economy.quests.set(quest.id, quest)
    for (const [username, course] of Object.entries(courses)) {
      const userId = world.accountByName(username)?.user.id ?? ''
      // A plan names only what differs, and the rest comes from here: ece's `progress: 12` becomes
      // a course with no claims and no visit.
      const fresh = { progress: 0, claims: 0, visitStartedAt: null }
      world.economy.purseOf(userId).quests.set(quest.id, { ...fresh, ...course })
      // Keeps the quest's totals in step with its courses: the one claim of deniz in the evening
      // quest makes `paidClaims` 1 and `spentZel` 40. Without this, the budget check in `Quests`
      // would start from too little spent.
      quest.paidClaims += course.claims ?? 0
      quest.spentZel += (course.claims ?? 0) * reward
    }
  }
}
