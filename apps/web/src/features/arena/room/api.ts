/** What can be done with a team's session. */

import type { ArenaSession, TeammateRating } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { updateCachedData } from '../../../core/server/cachedData'
import { arenaKeys } from '../api'

export interface SessionRatings {
  ratings: ({ userId: Snowflake } & TeammateRating)[]
  createSquad: boolean
}

export const sessionApi = {
  /** null takes the code away. */
  setPartyCode: (sessionId: Snowflake, code: string | null) =>
    api.put<ArenaSession>(path`/arena/sessions/${sessionId}/party-code`, { code }),
  end: (sessionId: Snowflake) => api.post<ArenaSession>(path`/arena/sessions/${sessionId}/end`),
  inviteGuest: (sessionId: Snowflake, userId: Snowflake) =>
    api.post<ArenaSession>(path`/arena/sessions/${sessionId}/guests`, { userId }),
  /** Takes the place of what the user has said before. */
  rate: (sessionId: Snowflake, ratings: SessionRatings) =>
    api.post(path`/arena/sessions/${sessionId}/ratings`, ratings),
}

/** Takes a session as an answer or an event brings it; a read that was under way cannot bring the old one back. */
export function keepSession(queryClient: QueryClient, session: ArenaSession): void {
  updateCachedData<ArenaSession>(queryClient, { queryKey: arenaKeys.session(session.id) }, () => session)
}
