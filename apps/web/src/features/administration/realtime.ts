import type { GatewayEventName } from '@kelva/contract/gatewayEvents'
import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { onAnyEvent } from '../../core/gateway/gateway'

/**
 * Reads lists again when an event of the given types reports a change by others. `types` must be the same list at every
 * call.
 */
export function useInvalidateOnDispatch(
  communityId: Snowflake,
  types: readonly GatewayEventName[],
  queryKey: readonly unknown[],
): void {
  const queryClient = useQueryClient()
  const key = JSON.stringify(queryKey)
  useEffect(
    () =>
      onAnyEvent(async ([type, data]) => {
        if (!types.includes(type) || !('communityId' in data) || data.communityId !== communityId) return
        const lists = { queryKey: JSON.parse(key) }
        // The first answer may be on its way, and older than the event. It would count as new.
        await queryClient.cancelQueries(lists)
        void queryClient.invalidateQueries(lists)
      }),
    [queryClient, communityId, types, key],
  )
}
