/** What moderators do to people and messages, whichever door they use, and the cases that remain of it. */
import {
  AUTOMOD_MODERATOR_ID,
  CASE_COUNT_KEYS,
  type CaseCounts,
  type ModerationCase,
  type ModerationCaseType,
  type ModerationUserRecord,
  RECORD_CASES_MAX,
} from '@kelva/contract/moderation'
import { isTimedOut } from '@kelva/contract/permissions'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { snowflakeTime } from '@kelva/contract/snowflake'
import { removeMember } from '../membership'
import type { Platform } from '../platform'
import { moderates } from '../rights'
import type { CaseState, CommunityState, MessageState, World } from '../state'
import { userView } from '../views'
import { mayRead, openReports } from './reports'

/**
 * AutoMod's id stands for a rule and not a person, so no user is looked up for it and `moderator`
 * is null.
 */
export const caseView = (world: World, recorded: CaseState): ModerationCase => ({
  ...recorded,
  moderator: recorded.moderatorId === AUTOMOD_MODERATOR_ID ? null : userView(world, recorded.moderatorId),
  target: userView(world, recorded.targetUserId),
})

/** Newest first. */
export const casesOf = (world: World, communityId: Snowflake): CaseState[] =>
  [...world.cases.values()].filter((one) => one.communityId === communityId).reverse()

/**
 * Apart from `reason` and `reportIds`, whatever is added here is copied onto the stored case by
 * `addCase` as it is.
 */
interface CaseFields {
  /**
   * Null or missing becomes an empty string in the case, so readers of a case need not handle
   * null.
   */
  reason?: string | null
  /**
   * Worked out by `timeOutMember` from the end of the timeout; the other actions here do not set
   * it.
   */
  durationSec?: number
  /** The reports that it answers. */
  reportIds?: Snowflake[]
}

/** Writes down what was done to somebody. What a rule did has no `actorId`. */
export function addCase(
  world: World,
  communityId: Snowflake,
  actorId: Snowflake | null,
  type: ModerationCaseType,
  targetUserId: Snowflake,
  { reason, reportIds = [], ...fields }: CaseFields = {},
  at = world.now(),
): CaseState {
  // The id and `createdAt` are made from the same `at`, so they agree even for a case dated in the
  // past. `durationSec` is left out altogether when it was not given.
  const recorded = {
    id: world.newId(at),
    communityId,
    targetUserId,
    type,
    reason: reason ?? '',
    ...fields,
    moderatorId: actorId ?? AUTOMOD_MODERATOR_ID,
    reportIds,
    createdAt: world.iso(at),
  }
  // `casesOf` reverses the order of insertion and does not sort by time. Cases with a past `at`
  // must therefore be added oldest first, or they will be listed as newer than they are.
  world.cases.set(recorded.id, recorded)
  return recorded
}

/** The same, and tells the other moderators. */
export function recordCase(
  platform: Platform,
  community: CommunityState,
  actorId: Snowflake | null,
  type: ModerationCaseType,
  targetUserId: Snowflake,
  fields: CaseFields = {},
): ModerationCase {
  const { world } = platform
  const view = caseView(world, addCase(world, community.id, actorId, type, targetUserId, fields))
  // The recipients are worked out after the act itself. Somebody just kicked or banned has already
  // left `members`, and so is not told of their own case even if they used to moderate.
  const moderators = [...community.members.keys()].filter((userId) => moderates(world, community, userId))
  platform.gateway.send(moderators, 'MODERATION_CASE_CREATE', view)
  return view
}

// ── What is done to members ─────────────────────────────────────────────────────────────────────────────────────────

/** Silences a member until then, or lets them speak again. */
export function timeOutMember(
  platform: Platform,
  community: CommunityState,
  actorId: Snowflake | null,
  targetId: Snowflake,
  until: IsoTime | null,
  fields: CaseFields = {},
): ModerationCase | null {
  const target = community.members.get(targetId)
  // Nothing is changed, logged or recorded for somebody who is not a member, and null tells the
  // caller so.
  if (!target) return null
  const now = platform.now()
  // The member is changed in place further down, so the old value and `wasSilent` must be read
  // before that. Read later, the log would show the new time twice and lifting a timeout would
  // never find anybody silent.
  const before = { timeoutUntil: target.timeoutUntil }
  const wasSilent = isTimedOut(target, now)
  // Only a voice session in this community ends; one in another community or in a conversation
  // goes on.
  if (until && platform.voice.stateOf(targetId)?.communityId === community.id) platform.voice.end(targetId, 'timeout')
  platform.changingRights(community, () => {
    target.timeoutUntil = until
  })
  platform.memberChanged(community, targetId)
  // Rules have entries of their own in the log.
  if (actorId) {
    const { reason } = fields
    platform.log(community, actorId, 'MEMBER_UPDATE', targetId, { reason, before, after: { timeoutUntil: until } })
  }
  // Lifting a timeout makes a case only if it was still in force. If it had run out by itself, the
  // old time is cleared and the change logged, but the result is null.
  if (!until) return wasSilent ? recordCase(platform, community, actorId, 'UNTIMEOUT', targetId, fields) : null
  // Measured from the `now` read at the start: an end 3,600,000 ms ahead gives 3600 seconds. It is
  // spread last, so it replaces a duration passed in `fields`.
  const durationSec = Math.round((Date.parse(until) - now) / 1000)
  return recordCase(platform, community, actorId, 'TIMEOUT', targetId, { ...fields, durationSec })
}

export function kickMember(
  platform: Platform,
  community: CommunityState,
  actorId: Snowflake,
  targetId: Snowflake,
  fields: CaseFields = {},
): ModerationCase {
  // The removal comes before the case, so that the kicked member is not among the moderators who
  // are told of it.
  removeMember(platform, community, targetId, 'kicked')
  platform.log(community, actorId, 'MEMBER_KICK', targetId, { reason: fields.reason })
  return recordCase(platform, community, actorId, 'KICK', targetId, fields)
}

export function banUser(
  platform: Platform,
  community: CommunityState,
  actorId: Snowflake,
  targetId: Snowflake,
  deleteMessageSeconds: number,
  fields: CaseFields = {},
): ModerationCase {
  const { world } = platform
  // `||` also turns an empty reason into null, for the ban and the log. The case gets the
  // untouched `fields` and stores an empty string instead.
  const reason = fields.reason || null
  // A second ban of the same person replaces the entry, with its reason, time and actor.
  community.bans.set(targetId, { reason, createdAt: world.iso(), actorId })
  // Zero seconds leaves all messages in place; the number is also kept in the log entry below.
  deleteRecentMessages(platform, community, actorId, targetId, deleteMessageSeconds)
  removeMember(platform, community, targetId, 'banned')
  banChanged(platform, community, 'COMMUNITY_BAN_ADD', targetId)
  platform.log(community, actorId, 'MEMBER_BAN_ADD', targetId, { reason, after: { deleteMessageSeconds } })
  return recordCase(platform, community, actorId, 'BAN', targetId, fields)
}

export function liftBan(platform: Platform, community: CommunityState, actorId: Snowflake, targetId: Snowflake): void {
  // Deleting a ban that is not there does nothing, but the event, the log entry and the UNBAN case
  // follow all the same. Call it only for somebody who is banned.
  community.bans.delete(targetId)
  banChanged(platform, community, 'COMMUNITY_BAN_REMOVE', targetId)
  platform.log(community, actorId, 'MEMBER_BAN_REMOVE', targetId)
  recordCase(platform, community, actorId, 'UNBAN', targetId)
}

/** Only people who moderate the community are told of bans. */
function banChanged(
  platform: Platform,
  community: CommunityState,
  event: 'COMMUNITY_BAN_ADD' | 'COMMUNITY_BAN_REMOVE',
  targetId: Snowflake,
) {
  // One object serves all recipients; the callback returns undefined for those who are to get
  // nothing.
  const data = { communityId: community.id, user: userView(platform.world, targetId) }
  platform.toCommunity(community, event, (userId: Snowflake) =>
    moderates(platform.world, community, userId) ? data : undefined,
  )
}

// ── What is done to messages ────────────────────────────────────────────────────────────────────────────────────────

/** Removes messages from their channel; people who review a report still see where they were. */
function takeAway(world: World, channelId: Snowflake, messages: readonly MessageState[], by: Snowflake | null) {
  // The list is the channel's own and is changed in place. Each message must be the very object
  // that is in it: for a stranger `indexOf` gives -1, and `splice(-1, 1)` would take away the last
  // message of the channel. Nor may `messages` be that same list, since it shrinks during the
  // loop.
  const list = world.messagesOf(channelId)
  for (const message of messages) list.splice(list.indexOf(message), 1)
  const deleted = messages.map((message) => ({ message, by, at: world.iso() }))
  // Earlier deletions stay in front, so the list keeps the order in which messages were taken
  // away.
  world.deletedMessages.set(channelId, [...(world.deletedMessages.get(channelId) ?? []), ...deleted])
}

/** Deletes a message, somebody's own or, in a community, another one's. */
export function deleteMessage(
  platform: Platform,
  community: CommunityState | null,
  actorId: Snowflake,
  message: MessageState,
  fields: CaseFields = {},
): ModerationCase | null {
  const { id, channelId, authorId } = message
  takeAway(platform.world, channelId, [message], actorId)
  platform.toPlace(channelId, 'MESSAGE_DELETE', { id, channelId, deletedBy: actorId })
  // Deleting one's own message, or any message in a conversation, is no moderation: it disappears
  // and the channel is told, but there is neither log entry nor case.
  if (!community || authorId === actorId) return null
  platform.log(community, actorId, 'MESSAGE_DELETE', authorId, { reason: fields.reason, after: { channelId } })
  // A message from a webhook has no author, so its deletion is logged but cannot become a case
  // about somebody.
  return authorId ? recordCase(platform, community, actorId, 'MESSAGE_DELETE', authorId, fields) : null
}

/** What the platform's own staff take away: the community's moderators see that, and not who it was. */
export function removeForEverybody(platform: Platform, message: MessageState) {
  const { id, channelId, authorId, communityId } = message
  // The null goes into the record of the deletion, the event and the log alike; an id in one of
  // them would reveal the staff member. No case is recorded either.
  takeAway(platform.world, channelId, [message], null)
  platform.toPlace(channelId, 'MESSAGE_DELETE', { id, channelId, deletedBy: null })
  const community = communityId ? platform.world.communities.get(communityId) : undefined
  if (community) platform.log(community, null, 'MESSAGE_DELETE', authorId, { after: { channelId } })
}

function deleteRecentMessages(
  platform: Platform,
  community: CommunityState,
  actorId: Snowflake,
  authorId: Snowflake,
  seconds: number,
) {
  // Without this, `since` would equal the present moment, and a message written in the same
  // millisecond would be deleted although nobody asked for it.
  if (seconds === 0) return
  // With 3600 seconds, everything written from exactly one hour ago onwards is taken, the limit
  // itself included.
  const since = platform.now() - seconds * 1000
  for (const { id: channelId } of platform.world.channelsOf(community.id)) {
    // `filter` makes a new array, which `takeAway` needs because it shortens the channel's list
    // while it goes through this one.
    const gone = platform.world
      .messagesOf(channelId)
      .filter((message) => message.authorId === authorId && Date.parse(message.createdAt) >= since)
    // Channels without such messages get no event; the others get one event with all their ids.
    if (gone.length === 0) continue
    takeAway(platform.world, channelId, gone, actorId)
    platform.toPlace(channelId, 'MESSAGE_DELETE_BULK', { channelId, ids: gone.map(({ id }) => id) })
  }
}

// ── What is known of somebody ───────────────────────────────────────────────────────────────────────────────────────

/** What a moderator may know of somebody; reports about the moderator are left out. */
export function moderationRecord(
  world: World,
  community: CommunityState,
  userId: Snowflake,
  readerId: Snowflake,
): ModerationUserRecord {
  // Membership and ban are looked up separately, so a person who has left or was banned still has
  // a record, with `member` null.
  const member = community.members.get(userId)
  const ban = community.bans.get(userId)
  const cases = casesOf(world, community.id).filter((one) => one.targetUserId === userId)
  const counts: CaseCounts = { warnings: 0, timeouts: 0, kicks: 0, bans: 0, notes: 0, messageDeletes: 0 }
  for (const { type } of cases) {
    // Types without a key appear among the cases but are not counted.
    const key = CASE_COUNT_KEYS[type]
    if (key) counts[key]++
  }
  // The counts cover all cases of the person, while the list is cut to the newest
  // RECORD_CASES_MAX, so the counts may add up to more than the list shows. Open reports are
  // counted as the reader may see them, and two moderators can get different numbers.
  return {
    user: userView(world, userId),
    member: member
      ? {
          nickname: member.nickname,
          roleIds: [...member.roleIds],
          joinedAt: member.joinedAt,
          timeoutUntil: member.timeoutUntil,
        }
      : null,
    ban: ban ? { reason: ban.reason } : null,
    accountCreatedAt: world.iso(snowflakeTime(userId)),
    openReports: openReports(world, community.id).filter(
      (report) => report.targetUserId === userId && mayRead(world, report, readerId),
    ).length,
    counts,
    cases: cases.slice(0, RECORD_CASES_MAX).map((one) => caseView(world, one)),
  }
}
