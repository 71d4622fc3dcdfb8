import { useEffect, useReducer } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import type { Snowflake } from '../../../core/records'

/** The longest delay that timers know. */
const MAX_DELAY_MS = 2 ** 31 - 1

/** Draws the component again when the user's timeout ends: the permissions change then, and no event says so. */
export function useTimeoutEnd(communityId: Snowflake | undefined): void {
  const until = useGatewayStore(({ communities }) =>
    communityId ? communities[communityId]?.member.timeoutUntil : undefined,
  )
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    const left = until ? Date.parse(until) - Date.now() : 0
    if (left <= 0) return
    const timer = setTimeout(redraw, Math.min(left, MAX_DELAY_MS))
    return () => clearTimeout(timer)
  }, [until])
}
