/** The daily numbers of the platform, and what they come to over a time. */
import { DAY_MS } from '@kelva/contract/durations'
import { snowflakeTime } from '@kelva/contract/snowflake'
import type { StaffKpi } from '@kelva/contract/staff/overview'
import type { World } from '../state'
import { everyCommunity } from './communities'
import { crowdDays } from './crowdLife'

/**
 * One day's numbers by metric. A missing metric means that nothing is known for that day, which is
 * not the same as 0.
 */
type Values = Record<string, number>

/** In the order in which the staff read them. */
const HEADLINES: readonly (readonly [metric: string, kind: 'sum' | 'average' | 'latest', source?: string])[] = [
  ['users.new', 'sum'],
  ['users.active', 'average'],
  ['users.mau', 'latest'],
  ['messages.new', 'sum'],
  ['voice.minutes', 'sum', 'voice.seconds'],
  ['communities.new', 'sum'],
  ['reports.new', 'sum'],
  ['reports.resolved', 'sum'],
  ['feedback.new', 'sum'],
  ['uploads.bytes', 'sum'],
  ['storage.bytes', 'latest'],
]

/** Adds what really is in the world to the days of the crowd, which begin with `firstDay`. */
function addRecords(world: World, days: Values[], firstDay: number) {
  // One set per day, so somebody who writes ten messages in a day counts as one active user.
  const writers = days.map(() => new Set<string | null>())
  const placeOf = (at: number) => Math.floor(at / DAY_MS) - firstDay
  /** The index is negative for records from before the first day. */
  const add = (metric: string, place: number, amount = 1) => {
    // Places outside the range, and NaN from an unreadable date, find no day and are ignored.
    const values = days[place]
    if (values) values[metric] = (values[metric] ?? 0) + amount
  }
  // For running totals: a record counts on its own day and all later ones. With 14 days, place 12
  // adds to days 12 and 13, and place -5 adds to all 14.
  const addFrom = (metric: string, place: number, amount = 1) => {
    for (let day = Math.max(0, place); day < days.length; day++) add(metric, day, amount)
  }

  // Has to come before the records are added, since it overwrites. Quiet days then count as 0
  // instead of unknown.
  for (const values of days) {
    for (const metric of ['reports.new', 'reports.resolved', 'feedback.new']) values[metric] = 0
  }
  for (const { user } of world.accounts.values()) {
    const place = placeOf(Date.parse(user.createdAt ?? ''))
    add('users.new', place)
    addFrom('users.total', place)
  }
  for (const { createdAt } of everyCommunity(world)) {
    const place = placeOf(Date.parse(createdAt))
    add('communities.new', place)
    addFrom('communities.total', place)
  }
  for (const message of [...world.messages.values()].flat()) {
    const place = placeOf(Date.parse(message.createdAt))
    add('messages.new', place)
    writers[place]?.add(message.authorId)
  }
  // Only after all messages have been read are the sets complete.
  for (const [place, { size }] of writers.entries()) add('users.active', place, size)
  for (const { createdAt, resolvedAt } of world.reports.values()) {
    add('reports.new', placeOf(Date.parse(createdAt)))
    if (resolvedAt) add('reports.resolved', placeOf(Date.parse(resolvedAt)))
  }
  for (const { createdAt } of world.staff.feedback.values()) add('feedback.new', placeOf(Date.parse(createdAt)))
  for (const { id, size } of world.attachments.values()) {
    const place = placeOf(snowflakeTime(id))
    add('uploads.bytes', place, size)
    addFrom('storage.bytes', place, size)
  }
}

/**
 * Null if no day has the metric. An average divides by the days that have a value, not by the
 * length of the range: 10, none and 13 give 23 / 2, rounded to 12.
 */
function headline(days: readonly Values[], metric: string, kind: string): number | null {
  const values = days.flatMap((day) => day[metric] ?? [])
  if (values.length === 0) return null
  if (kind === 'latest') return values.at(-1)!
  const sum = values.reduce((total, value) => total + value, 0)
  return kind === 'average' ? Math.round(sum / values.length) : sum
}

/** The days of a range, today included, and its headline numbers beside those of the equally long time before. */
export function statisticsOf(world: World, range: number, now: number) {
  // Twice the range, ending today. With a range of 7 and today as day 100 it starts at 87: days 87
  // to 93 are the time before, 94 to 100 the range itself.
  const firstDay = Math.floor(now / DAY_MS) - 2 * range + 1
  const values = crowdDays(world, firstDay, now)
  // Must be read before addRecords, which changes these same days in place and would mix in the
  // real messages.
  const crowdMessages = headline(values.slice(range), 'messages.new', 'sum') ?? 0
  addRecords(world, values, firstDay)

  const kpis = HEADLINES.map(([metric, kind, source = metric]): StaffKpi => {
    const numberOf = (days: Values[]) => {
      // Seconds are summed before they are rounded to minutes: two days of 90 seconds make 3
      // minutes, while rounding each day would make 4.
      const value = headline(days, source, kind)
      return value !== null && source === 'voice.seconds' ? Math.round(value / 60) : value
    }
    return { metric, kind, value: numberOf(values.slice(range)), previous: numberOf(values.slice(0, range)) }
  })
  // Places count from the start of the slice, so the range is added back to find the date, which
  // is in UTC.
  const series = values.slice(range).map((day, place) => ({
    day: new Date((firstDay + range + place) * DAY_MS).toISOString().slice(0, 10),
    values: day,
  }))
  return { series, kpis, crowdMessages }
}
