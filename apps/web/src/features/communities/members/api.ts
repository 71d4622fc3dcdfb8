import type { Member, Snowflake } from '@kelva/contract/records'
import { serverNow } from '../../../core/gateway/serverNow'
import { api, path } from '../../../core/server/api'
import { attemptsAt } from '../../../core/server/attempts'
import { unlessGone } from '../../../core/server/unlessGone'

interface MemberPatch {
  /** Null removes the nickname. */
  nickname?: string | null
}

/** Changes a member; `@me` is the signed-in user, who needs no rights over others for that. */
export async function updateMember(communityId: Snowflake, userId: Snowflake | '@me', patch: MemberPatch) {
  await api.patch(path`/communities/${communityId}/members/${userId}`, patch)
}

/**
 * Silences a member for the given time, or lets them speak again. Repeated after a lost answer, it neither notifies
 * them twice nor restarts their time.
 */
export async function setTimeoutOf(
  communityId: Snowflake,
  userId: Snowflake,
  seconds: number | null,
  reason: string | undefined,
): Promise<void> {
  const timeoutUntil = seconds === null ? null : new Date((await serverNow()) + seconds * 1000).toISOString()
  const address = path`/communities/${communityId}/members/${userId}`
  await attemptsAt(`timeouts ${communityId} ${userId}`)(
    { seconds, reason },
    async () => {
      await api.patch(address, { timeoutUntil, reason })
      return true
    },
    async () => {
      const { timeoutUntil: stored } = await api.get<Member>(address)
      const isDone = stored && timeoutUntil ? Date.parse(stored) === Date.parse(timeoutUntil) : !stored && !timeoutUntil
      return isDone || undefined
    },
  )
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
  await unlessGone(api.post(path`/communities/${communityId}/leave`), 'UNKNOWN_COMMUNITY')
}
