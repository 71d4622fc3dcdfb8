/** Tells the server how ready this member is. */

import type { Snowflake } from '@kelva/contract/records'
import { onAccountChange } from '../../core/account/accountReset'
import { ApiError } from '../../core/server/api'
import { cinemaApi, type ReadyReport } from './api'

const REPEAT_MS = 2000

let newest = 0
let last: Promise<void> = Promise.resolve()
onAccountChange(() => {
  newest += 1
})

/**
 * Sends after all earlier reports of the page, since the last one to arrive counts. The last one is repeated until the
 * server has received it: others may wait for this member.
 */
export function reportReadiness(salonId: Snowflake, report: ReadyReport): void {
  newest += 1
  const turn = newest
  const tell = async (): Promise<void> => {
    try {
      await cinemaApi.ready(salonId, report)
    } catch (error) {
      const isUnheard = error instanceof ApiError && (error.status === 0 || error.status >= 500)
      if (!isUnheard || turn !== newest) return
      await new Promise((resolve) => setTimeout(resolve, REPEAT_MS))
      if (turn === newest) await tell()
    }
  }
  last = last.then(tell)
}
