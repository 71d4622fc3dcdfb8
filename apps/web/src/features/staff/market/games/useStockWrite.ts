import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'
import type { Snowflake } from '../../../../core/records'
import { useSudo } from '../../kit'
import { staffMarketKeys } from '../api'

/** Changes a pack's codes, and reads again where they are counted. */
export function useStockWrite(itemId: Snowflake) {
  const { run } = useSudo()
  const queryClient = useQueryClient()
  return useCallback(
    async <Answer>(write: () => Promise<Answer>): Promise<Answer> => {
      const answer = await run(write)
      for (const queryKey of [staffMarketKeys.stock(itemId), staffMarketKeys.items, staffMarketKeys.games]) {
        void queryClient.invalidateQueries({ queryKey })
      }
      return answer
    },
    [run, queryClient, itemId],
  )
}
