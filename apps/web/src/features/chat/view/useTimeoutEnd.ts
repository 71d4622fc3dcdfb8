import type { Snowflake } from '@kelva/contract/records'
import { useRedrawAt } from '../../../core/hooks/runAt'
import { useGatewayStore } from '../../../core/realtime/store'

/** Renders the component again when the user's timeout ends, because the permissions change then. */
export function useTimeoutEnd(communityId: Snowflake | undefined): void {
  const until = useGatewayStore(({ communities }) =>
    communityId ? communities[communityId]?.member.timeoutUntil : undefined,
  )
  useRedrawAt(until ? Date.parse(until) : null)
}
