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
      onAnyEvent(([type, data]) => {
        if (!types.includes(type) || !('communityId' in data) || data.communityId !== communityId) return
        void queryClient.invalidateQueries({ queryKey: JSON.parse(key) })
      }),
    [queryClient, communityId, types, key],
  )
}
