/** Lines with anything on them. The text may hold thousands: it is passed through once, and no list is made. */
export function countLines(text: string): number {
  let count = 0
  for (const _ of text.matchAll(/\S[^\n]*/g)) count += 1
  return count
}
