/** What guards a community's doors: paused invites, and the alert when too many people come at once. */
import { MINUTE_MS } from '@kelva/contract/durations'
import { RAID_LIMITS, type RaidAlert, type SafetySettings } from '@kelva/contract/moderation'
import { canModerate } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { allows, communityRights } from '../rights'
import type { CommunityState } from '../state'

/** People who moderate or run the community are told of raids and of paused invites. */
const guardsOf = (platform: Platform, community: CommunityState): Snowflake[] =>
  [...community.members.keys()].filter((userId) => {
    const rights = communityRights(platform.world, community, userId)
    return canModerate(rights) || allows(rights, 'MANAGE_COMMUNITY')
  })

export const areInvitesPaused = ({ safety }: CommunityState, now: number): boolean =>
  safety.invitesPausedUntil !== null && Date.parse(safety.invitesPausedUntil) > now

const joinsLastMinute = ({ safety }: CommunityState, now: number): number =>
  safety.joins.filter((at) => at > now - MINUTE_MS).length

export function safetyView(community: CommunityState, now: number): SafetySettings {
  const { joins: _, lastAlertAt: __, ...settings } = community.safety
  const { id, verificationLevel, explicitContentFilter } = community
  return {
    communityId: id,
    verificationLevel,
    explicitContentFilter,
    ...settings,
    joinsLastMinute: joinsLastMinute(community, now),
  }
}

export function safetyChanged(platform: Platform, community: CommunityState): void {
  platform.gateway.send(guardsOf(platform, community), 'SAFETY_UPDATE', safetyView(community, platform.now()))
}

/** Counts a newcomer and raises the alarm when there were too many in the last minute. */
export function countJoin(platform: Platform, community: CommunityState): void {
  const now = platform.now()
  const { safety } = community
  safety.joins = [...safety.joins.filter((at) => at > now - MINUTE_MS), now]
  const joins = safety.joins.length
  const isCalm = safety.raidJoinThreshold === 0 || joins <= safety.raidJoinThreshold
  if (isCalm || now - safety.lastAlertAt < RAID_LIMITS.alertCooldownMinutes * MINUTE_MS) return
  safety.lastAlertAt = now
  if (safety.raidAutoPause && !areInvitesPaused(community, now)) {
    safety.invitesPausedUntil = platform.world.iso(now + RAID_LIMITS.autoPauseMinutes * MINUTE_MS)
  }
  const alert: RaidAlert = {
    communityId: community.id,
    joinsLastMinute: joins,
    threshold: safety.raidJoinThreshold,
    invitesPausedUntil: areInvitesPaused(community, now) ? safety.invitesPausedUntil : null,
    at: platform.world.iso(now),
  }
  platform.log(community, null, 'COMMUNITY_RAID_ALERT')
  platform.gateway.send(guardsOf(platform, community), 'RAID_ALERT', alert)
  safetyChanged(platform, community)
}
