import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useSudo } from '../../kit'
import { staffMarketKeys } from '../api'

/** Changes a pack's codes, and reads again where they are counted: a change whose answer got lost shows there too. */
export function useStockWrite(itemId: Snowflake) {
  const { run } = useSudo()
  const queryClient = useQueryClient()
  return useCallback(
    async <Answer>(write: () => Promise<Answer>): Promise<Answer> => {
      try {
        return await run(write)
      } finally {
        for (const queryKey of [staffMarketKeys.stock(itemId), staffMarketKeys.items, staffMarketKeys.games]) {
          void queryClient.invalidateQueries({ queryKey })
        }
      }
    },
    [run, queryClient, itemId],
  )
}
