/** What good teammates have earned in this week. */
export function ArenaZelWeek() {
  return null
}
