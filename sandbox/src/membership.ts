/** People coming to a community and leaving it, whichever door they use. */

import type { Snowflake } from '@kelva/contract/records'
import { snowflakeTime } from '@kelva/contract/snowflake'
import { SYSTEM_CHANNEL_FLAGS } from '@kelva/contract/tables'
import { watchBoardRights } from './boards/boards'
import { addMember } from './founding'
import { areInvitesPaused, countJoin } from './moderation/safety'
import type { Platform } from './platform'
import { markRead, postMessage } from './posting'
import { forbidden, limitReached, Refusal } from './refusals'
import type { Account, CommunityState } from './state'
import { communityView, memberView, userView } from './views'

/** How old an account must be, by the community's verification level. */
const MIN_AGE_MS = [0, 0, 5 * 60_000, 10 * 60_000, 10 * 60_000]

/** What a community asks of an account before it may come in, and again before it may write. */
export function requireTrust(
  platform: Platform,
  { verificationLevel }: CommunityState,
  { emailVerified, user }: Account,
  unverified: string,
) {
  if (verificationLevel >= 1 && !emailVerified) throw new Refusal(403, 'EMAIL_NOT_VERIFIED', unverified)
  const missing = MIN_AGE_MS[verificationLevel]! - (platform.now() - snowflakeTime(user.id))
  if (missing > 0) {
    throw new Refusal(403, 'FORBIDDEN', 'Hesabın bu topluluk için çok yeni.', {
      details: { reason: 'ACCOUNT_TOO_NEW' },
      retryAfter: missing / 1000,
    })
  }
}

/** Whether new members have to accept the rules before they write. */
export const asksForRules = ({ verificationLevel, rulesChannelId }: CommunityState) =>
  verificationLevel >= 1 && rulesChannelId !== null

/** Lets a person in and returns the community as its newest member receives it. */
export function joinCommunity(platform: Platform, community: CommunityState, account: Account) {
  const { world } = platform
  const userId = account.user.id
  const view = () => communityView(world, community, userId, platform.isOnline)
  if (community.members.has(userId)) return view()
  if (community.bans.has(userId)) throw new Refusal(403, 'BANNED', 'Bu topluluktan yasaklandın.')
  requireTrust(platform, community, account, 'Bu topluluğa katılmak için önce e-posta adresini doğrulaman gerekiyor.')
  if (areInvitesPaused(community, platform.now())) {
    throw forbidden('Bu topluluk şu an yeni üye kabul etmiyor.', 'INVITES_PAUSED')
  }
  const { communitiesJoined } = world.staff.setting('limits')
  if (world.communitiesOf(userId).length >= communitiesJoined) throw limitReached(communitiesJoined)

  addMember(world, community, userId, { pending: asksForRules(community) })
  // Messages from before somebody joined are not unread for them.
  for (const { id, lastMessageId } of world.channelsOf(community.id)) {
    if (lastMessageId) platform.toUser(userId, 'MESSAGE_ACK', markRead(world, userId, id, lastMessageId))
  }
  platform.toUser(userId, 'COMMUNITY_CREATE', view())
  const others = [...community.members.keys()].filter((memberId) => memberId !== userId)
  platform.gateway.send(others, 'COMMUNITY_MEMBER_ADD', memberView(world, community, userId))
  const quiet = community.systemChannelFlags & SYSTEM_CHANNEL_FLAGS.SUPPRESS_JOIN_MESSAGES
  if (community.systemChannelId && !quiet) {
    postMessage(platform, community.systemChannelId, userId, { type: 'SYSTEM_JOIN' })
  }
  countJoin(platform, community)
  return view()
}

/** Ends the memberships that were only for one visit. */
export function endVisits(platform: Platform) {
  for (const community of platform.world.communities.values()) {
    for (const member of [...community.members.values()]) {
      if (!member.temporary) continue
      if (member.roleIds.length) member.temporary = undefined
      else if (platform.gateway.sessionsOf(member.userId).length) member.temporary = 'connected'
      else if (member.temporary === 'connected') removeMember(platform, community, member.userId, 'left')
    }
  }
}

export type Departure = 'left' | 'kicked' | 'banned' | 'deleted'

/** Takes a person out and tells them why, and the others that they are gone. */
export function removeMember(platform: Platform, community: CommunityState, userId: Snowflake, reason: Departure) {
  const { world } = platform
  if (platform.voice.stateOf(userId)?.communityId === community.id) {
    platform.voice.end(userId, reason === 'left' ? 'left' : 'removed')
  }
  const tellBoards = watchBoardRights(platform, community)
  if (!community.members.delete(userId)) return
  tellBoards()
  for (const thread of world.threads.values()) if (thread.communityId === community.id) thread.members.delete(userId)
  const settings = world.accounts.get(userId)?.settings
  if (settings) {
    const stays = (id: Snowflake) => id !== community.id
    settings.communityOrder = settings.communityOrder.filter(stays)
    settings.communityFolders = settings.communityFolders
      .map((folder) => ({ ...folder, communityIds: folder.communityIds.filter(stays) }))
      .filter((folder) => folder.communityIds.length)
  }
  platform.toUser(userId, 'COMMUNITY_DELETE', { id: community.id, reason })
  const gone = { communityId: community.id, user: userView(world, userId) }
  platform.toCommunity(community, 'COMMUNITY_MEMBER_REMOVE', gone)
}
