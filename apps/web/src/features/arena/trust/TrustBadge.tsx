import type { ArenaTrustBand } from '../../../core/domain/arena'

/** The user's score in a few characters. */
export function TrustBadge(_: { score: number | null; band: ArenaTrustBand }) {
  return null
}
