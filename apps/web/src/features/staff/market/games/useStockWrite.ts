import type { Snowflake } from '@kelva/contract/records'
import { useStaffWrite } from '../../kit'
import { staffMarketKeys } from '../api'

/** Changes a pack's codes, and reads their numbers again. The caller reports the result. */
export function useStockWrite(itemId: Snowflake) {
  const write = useStaffWrite()
  const refresh = [staffMarketKeys.stock(itemId), staffMarketKeys.items, staffMarketKeys.games]
  return <Answer>(change: () => Promise<Answer>) => write(change, { done: null, refresh })
}
