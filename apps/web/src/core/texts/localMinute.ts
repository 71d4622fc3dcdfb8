/**
 * The local date and time of an instant to its minute, as fields for them hold it, such as 2026-03-09T08:30. It is put
 * together from its parts: time zones were once apart by seconds too, and a year on its way to 2027 passes through 202.
 */
export function localMinute(date: Date): string {
  const padded = (value: number, length = 2) => String(value).padStart(length, '0')
  const day = [padded(date.getFullYear(), 4), padded(date.getMonth() + 1), padded(date.getDate())]
  return `${day.join('-')}T${padded(date.getHours())}:${padded(date.getMinutes())}`
}
