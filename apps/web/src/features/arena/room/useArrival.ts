import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { type TeamRoomEntry, teamRoomPath } from '../useEnterTeamRoom'

export interface Arrival {
  /** A match has led the user here, and they are still to join the team's voice. */
  isLed: boolean
  end: () => void
}

/**
 * How the user came to a team's room. The address forgets it at once: the history would keep it, and open their microphone
 * to the team whenever they come back or load the page again.
 */
export function useArrival(sessionId: Snowflake): Arrival {
  const entry = useLocation().state as TeamRoomEntry | null
  const navigate = useNavigate()
  const [ledTo, setLedTo] = useState<Snowflake | null>(null)
  const isLed = entry?.autoJoin === true
  useEffect(() => {
    if (!isLed) return
    setLedTo(sessionId)
    void navigate(teamRoomPath(sessionId), { replace: true })
  }, [isLed, sessionId, navigate])
  return { isLed: ledTo === sessionId, end: () => setLedTo(null) }
}
