import type { Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'
import { unlessGone } from '../../../core/server/unlessGone'

interface MemberPatch {
  /** Null takes the nickname away. */
  nickname?: string | null
  /** Null ends the timeout. */
  timeoutUntil?: string | null
  reason?: string
}

/** Changes a member; `@me` is the signed-in user, who may do so without rights over others. */
export async function updateMember(communityId: Snowflake, userId: Snowflake | '@me', patch: MemberPatch) {
  await api.patch(path`/communities/${communityId}/members/${userId}`, patch)
}

export async function kickMember(communityId: Snowflake, userId: Snowflake, reason?: string) {
  await unlessGone(api.delete(path`/communities/${communityId}/members/${userId}`, { reason }), 'UNKNOWN_USER')
}

export async function banMember(
  communityId: Snowflake,
  userId: Snowflake,
  ban: { reason?: string; deleteMessageSeconds: number },
) {
  await api.put(path`/communities/${communityId}/bans/${userId}`, ban)
}

export async function leaveCommunity(communityId: Snowflake) {
  await api.post(path`/communities/${communityId}/leave`)
}
