import type { Snowflake } from '@kelva/contract/records'
import { useCallback } from 'react'
import { useNavigate } from 'react-router'

export const teamRoomPath = (sessionId: Snowflake): string => `/arena/team/${sessionId}`

/** The navigation state for a team room whose voice is to be joined at once. */
export interface TeamRoomEntry {
  autoJoin?: boolean
}

/** Opens a team's room and joins its voice. */
export function useEnterTeamRoom(): (sessionId: Snowflake) => void {
  const navigate = useNavigate()
  return useCallback(
    (sessionId: Snowflake) => {
      const state: TeamRoomEntry = { autoJoin: true }
      void navigate(teamRoomPath(sessionId), { state })
    },
    [navigate],
  )
}
