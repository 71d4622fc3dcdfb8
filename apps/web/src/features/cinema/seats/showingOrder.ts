import { CINEMA_LIMITS, type SalonMember } from '@kelva/contract/cinema'
import type { Snowflake, VoiceState } from '@kelva/contract/records'

const SEATS_PER_ROW = 8

type StageVoice = Readonly<Record<Snowflake, Pick<VoiceState, 'suppress'>>>

/** The audience of a stage is in its voice room too, but suppressed. */
export const isOnStage = (voice: StageVoice | undefined, userId: Snowflake | null): boolean => {
  const state = userId === null ? undefined : voice?.[userId]
  return state !== undefined && !state.suppress
}

/** The rows of a showing: the host, the people on stage, then the others, as far as there are seats. */
export function seatRows(
  members: readonly SalonMember[],
  ownerId: Snowflake,
  voice: StageVoice | undefined,
): SalonMember[][] {
  const groups: [SalonMember[], SalonMember[], SalonMember[]] = [[], [], []]
  for (const member of members) {
    groups[member.user.id === ownerId ? 0 : isOnStage(voice, member.user.id) ? 1 : 2].push(member)
  }
  const seated = groups.flat().slice(0, CINEMA_LIMITS.seatsShown)
  const rows: SalonMember[][] = []
  for (let at = 0; at < seated.length; at += SEATS_PER_ROW) rows.push(seated.slice(at, at + SEATS_PER_ROW))
  return rows
}
