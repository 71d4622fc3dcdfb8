import type { Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

/** Null takes the nickname away. */
export function changeOwnNickname(communityId: Snowflake, nickname: string | null): Promise<void> {
  return api.patch(path`/communities/${communityId}/members/@me`, { nickname })
}
