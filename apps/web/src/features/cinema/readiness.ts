/** Tells the server how far this member is. */
import type { Snowflake } from '../../core/records'
import { cinemaApi, type ReadyReport } from './api'

let last: Promise<unknown> = Promise.resolve()

/**
 * Reports after all earlier reports of the page, since the last one to arrive counts. Never rejects: a report that fails is
 * made good by the next one.
 */
export function reportReadiness(salonId: Snowflake, report: ReadyReport): Promise<unknown> {
  last = last.then(() => cinemaApi.ready(salonId, report)).catch(() => {})
  return last
}
