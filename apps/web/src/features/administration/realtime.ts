import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { subscribeDispatch } from '../../core/gateway/gateway'

/**
 * Fetches lists again when an event of the given types tells that others have changed them. `types` must be the same list
 * at every call.
 */
export function useInvalidateOnDispatch(
  communityId: Snowflake,
  types: readonly string[],
  queryKey: readonly unknown[],
): void {
  const queryClient = useQueryClient()
  const key = JSON.stringify(queryKey)
  useEffect(
    () =>
      subscribeDispatch((type, data) => {
        if (!types.includes(type) || (data as { communityId?: Snowflake } | null)?.communityId !== communityId) return
        void queryClient.invalidateQueries({ queryKey: JSON.parse(key) })
      }),
    [queryClient, communityId, types, key],
  )
}
