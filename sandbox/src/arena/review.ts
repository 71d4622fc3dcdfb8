/** When several teams have complained about somebody, one of the staff has a look. The arena itself shuts nobody out. */
import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { World } from '../state'
import type { RatingState, ReviewFlag } from './state'

/** The complaints of different matches about somebody, since the last time the staff looked. */
export function complaintsAbout({ arena, staff, now }: World, userId: Snowflake): RatingState[] {
  const { reviewDays, reviewReasons } = staff.setting('arena')
  const lastLook = [...arena.reviewFlags.values()].findLast((flag) => flag.userId === userId)?.createdAt ?? 0
  const since = Math.max(lastLook, now() - reviewDays * DAY_MS)
  return arena.ratings.filter(
    (rating) =>
      rating.userId === userId && rating.at > since && rating.reasonCodes.some((code) => reviewReasons.includes(code)),
  )
}

/** Opens a record about somebody once enough teams have complained. */
export function reviewPlayer(world: World, userId: Snowflake) {
  const { reviewFlags } = world.arena
  const open = [...reviewFlags.values()].find((flag) => flag.isOpen && flag.userId === userId)
  const complaints = complaintsAbout(world, userId)
  if (open) return void open.complaints.push(...complaints.filter((one) => !open.complaints.includes(one)))
  const teams = new Set(complaints.map(({ teamId }) => teamId))
  if (teams.size < world.staff.setting('arena').reviewSessions) return
  const flag: ReviewFlag = { id: world.newId(), userId, createdAt: world.now(), complaints, isOpen: true }
  reviewFlags.set(flag.id, flag)
}
