const FIRST_MS = 1000
const LONGEST_MS = 30_000

/**
 * How long to wait after so many failures in a row. After a restart of the server everybody asks, and better not at the
 * same moment.
 */
export function retryPause(failures: number): number {
  const longest = Math.min(LONGEST_MS, FIRST_MS * 2 ** (failures - 1))
  return longest / 2 + (longest / 2) * Math.random()
}
