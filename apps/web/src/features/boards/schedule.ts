/**
 * The calendar of boards and tasks: days, weeks that begin on Monday, and the groups of due cards. All of it is in the
 * time zone of the device, whatever zone the settings name.
 */
import type { BoardCard } from '@kelva/contract/boards'
import type { IsoTime } from '@kelva/contract/records'

export { monthWeeks } from '../../core/events/months'

/** In the order of the task list. */
export const DUE_BUCKETS = ['overdue', 'today', 'week', 'later', 'none', 'done'] as const
export type DueBucket = (typeof DUE_BUCKETS)[number]

export interface CalendarMonth {
  year: number
  /** From 0 for January. */
  month: number
}

/** The hour for a card without a date that is put on a day. */
const NOON = 12

/** Monday is 0. */
export const mondayIndex = (date: Date): number => (date.getDay() + 6) % 7

export const startOfDay = (date: Date): Date => addDays(date, 0)

/** Midnight this many calendar days later; days on which the clocks change are shorter or longer than others. */
export const addDays = (date: Date, days: number): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days)

export const startOfNextWeek = (date: Date): Date => addDays(date, 7 - mondayIndex(date))

export function dueBucket({ dueAt, dueDone }: Pick<BoardCard, 'dueAt' | 'dueDone'>, now = Date.now()): DueBucket {
  if (dueDone) return 'done'
  if (!dueAt) return 'none'
  const due = Date.parse(dueAt)
  const today = new Date(now)
  if (due < now) return 'overdue'
  if (due < addDays(today, 1).getTime()) return 'today'
  return due < startOfNextWeek(today).getTime() ? 'week' : 'later'
}

/** The groups that have cards, each in the order in which they came. */
export function groupByDueBucket<Card extends BoardCard>(
  cards: readonly Card[],
  now = Date.now(),
): { group: DueBucket; cards: Card[] }[] {
  const groups = new Map<DueBucket, Card[]>(DUE_BUCKETS.map((group) => [group, []]))
  for (const card of cards) groups.get(dueBucket(card, now))!.push(card)
  return [...groups].filter(([, members]) => members.length > 0).map(([group, members]) => ({ group, cards: members }))
}

/** A day of the calendar as text, such as 2026-03-09. */
export function dayKey(date: Date): string {
  const two = (value: number) => String(value).padStart(2, '0')
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
}

export const dayKeyOf = (instant: IsoTime): string => dayKey(new Date(instant))

export function parseDayKey(key: string): Date {
  const [year = 0, month = 1, day = 1] = key.split('-').map(Number)
  return new Date(year, month - 1, day)
}

export function shiftMonth({ year, month }: CalendarMonth, months: number): CalendarMonth {
  const first = new Date(year, month + months, 1)
  return { year: first.getFullYear(), month: first.getMonth() }
}

/** The dated cards by their day, each day in the order of its hours. */
export function cardsByDay<Card extends BoardCard>(cards: readonly Card[]): Map<string, Card[]> {
  const dated = cards
    .filter((card) => card.dueAt)
    .map((card) => ({ card, due: Date.parse(card.dueAt!) }))
    .sort((a, b) => a.due - b.due || (a.card.id < b.card.id ? -1 : 1))
  const days = new Map<string, Card[]>()
  for (const { card, due } of dated) {
    const key = dayKey(new Date(due))
    const day = days.get(key)
    if (day) day.push(card)
    else days.set(key, [card])
  }
  return days
}

/** The new due time of a card that is put on another day: at the hour that it had. */
export function moveDueToDay(oldDue: IsoTime | null | undefined, day: Date): IsoTime {
  const old = oldDue ? new Date(oldDue) : null
  const due = new Date(day)
  due.setHours(old?.getHours() ?? NOON, old?.getMinutes() ?? 0, 0, 0)
  return due.toISOString()
}
