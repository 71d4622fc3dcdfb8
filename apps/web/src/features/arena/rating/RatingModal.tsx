import type { Snowflake } from '../../../core/records'

interface RatingModalProps {
  sessionId: Snowflake
  onClose: () => void
}

/** Asks about every teammate of one session. */
export function RatingModal(_: RatingModalProps) {
  return null
}
