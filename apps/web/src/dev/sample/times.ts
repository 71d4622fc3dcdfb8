/** Today, moved by some days, at that time on this computer. */
export function todayAt(hour: number, minute: number, dayOffset = 0): Date {
  const date = new Date()
  date.setDate(date.getDate() + dayOffset)
  date.setHours(hour, minute, 0, 0)
  return date
}

/** A day in April 2026: the sample screens look the same whenever they are opened. */
export const screenDate = (hour: number, minute: number, day = 24): Date => new Date(2026, 3, day, hour, minute)
