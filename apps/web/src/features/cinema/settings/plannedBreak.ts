/** A break by the clock, as the owner of a showing types it. */

/** The next moment at which the device's clocks show the time HH:MM; null for an unfinished one. */
export function nextMomentAt(clock: string, now: number): number | null {
  const [hours = Number.NaN, minutes = Number.NaN] = clock.split(':').map((part) => (part ? Number(part) : Number.NaN))
  if (Number.isNaN(hours) || Number.isNaN(minutes)) return null
  const moment = new Date(now)
  moment.setHours(hours, minutes, 0, 0)
  // By the calendar, since a day can be longer or shorter than 24 hours.
  if (moment.getTime() <= now) moment.setDate(moment.getDate() + 1)
  return moment.getTime()
}
