/** Salons as pages see them. */
import { CINEMA_LIMITS, type CinemaUser, type Salon, type SalonMember, type SalonNote } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import type { MessageState, SalonMemberState, SalonState, World } from '../state'
import { userView } from '../views'

/**
 * Counted in code points, not in UTF-16 units.
 */
const PREVIEW_LENGTH = 80

/**
 * Narrows the general user view to what the cinema shows, and turns a missing picture into null.
 */
export function personView(world: World, userId: Snowflake): CinemaUser {
  const { id, displayName, username, avatarUrl, avatarArt, bot } = userView(world, userId)
  return { id, displayName, username, avatarUrl: avatarUrl ?? null, avatarArt: avatarArt ?? null, bot }
}

/**
 * Fields are named one by one, so members, watched times and figures stay out, and a new salon
 * field reaches pages only once it is added here. The poll is looked up among the messages on each
 * call instead of being stored.
 */
export function salonView(world: World, salon: SalonState): Salon {
  const { id, type, channelId, communityId, name, title, sourceType, sourceRef, durationMs, ownerFingerprint } = salon
  const { remotePolicy, remoteUserIds, duckEnabled, waitForAll, intermissionEveryMin, slowModeSec } = salon
  const { plannedBreakAt, plannedBreakMin, openMics, maxMembers, endedAt } = salon
  return {
    ...{ id, type, channelId, communityId, name, title, sourceType, sourceRef, durationMs, ownerFingerprint },
    ...{ remotePolicy, remoteUserIds, duckEnabled, waitForAll, intermissionEveryMin, slowModeSec },
    ...{ plannedBreakAt, plannedBreakMin, openMics, maxMembers, endedAt },
    owner: personView(world, salon.ownerId),
    pollMessageId: newestPoll(world, salon)?.id ?? null,
  }
}

/**
 * Of the fingerprint only the film's duration is passed on, null if there is none. The member's
 * state does not say whether they are online, so the caller must.
 */
export function salonMemberView(world: World, member: SalonMemberState, online: boolean): SalonMember {
  const { userId, readyState, match, fingerprint, subtitleLabel } = member
  const fileDurationMs = fingerprint?.durationMs ?? null
  return { user: personView(world, userId), readyState, match, fileDurationMs, subtitleLabel, online }
}

/**
 * Spreading the text keeps surrogate pairs whole, so the cut cannot split a simple emoji in half.
 * A message without a film moment gets 0; notesOf filters those out beforehand.
 */
export const noteView = ({ id, mediaTsMs = 0, authorId, content }: MessageState): SalonNote => ({
  messageId: id,
  mediaTsMs,
  authorId,
  preview: [...content].slice(0, PREVIEW_LENGTH).join(''),
})

/** What people wrote about moments of the film. */
export const notesOf = (world: World, salon: SalonState): SalonNote[] =>
  messagesSince(world, salon)
    .filter(({ mediaTsMs }) => mediaTsMs !== undefined)
    .slice(-CINEMA_LIMITS.notesMax)
    .map(noteView)

/** The latest poll that was made while the showing was open. */
export const newestPoll = (world: World, salon: SalonState): MessageState | undefined =>
  salon.type === 'community' ? messagesSince(world, salon).findLast(({ poll }) => poll) : undefined

/**
 * Leaves out messages written in the same channel before this showing opened; one from exactly
 * that moment counts. createdAt is text and openedAt a number of milliseconds, hence the parsing.
 */
const messagesSince = (world: World, { channelId, openedAt }: SalonState) =>
  world.messagesOf(channelId).filter(({ createdAt }) => Date.parse(createdAt) >= openedAt)
