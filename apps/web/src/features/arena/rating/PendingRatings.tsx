import type { Snowflake } from '../../../core/records'

/** The sessions whose teammates wait for the user's word. */
export function PendingRatings(_: { onRate: (sessionId: Snowflake) => void }) {
  return null
}
