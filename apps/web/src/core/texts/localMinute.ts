/**
 * The local date and time of an instant to its minute, in the form of input fields, such as 2026-03-09T08:30. It is
 * built from its parts: time zones once differed by seconds too, and while typing 2027 the year is 202 first.
 */
export function localMinute(date: Date): string {
  const padded = (value: number, length = 2) => String(value).padStart(length, '0')
  const day = [padded(date.getFullYear(), 4), padded(date.getMonth() + 1), padded(date.getDate())]
  return `${day.join('-')}T${padded(date.getHours())}:${padded(date.getMinutes())}`
}
