import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { claimFocus } from '@kelva/ui'

/**
 * Puts whoever comes from a report on it again, or on the next older one where it has left the queue; without a report on
 * the newest. `isDone` passes the report by even while it is still there.
 */
export function goOnInQueue(queue: HTMLElement, reportId: Snowflake | null, isDone = false): void {
  const rows = [...queue.querySelectorAll<HTMLElement>('[data-report]')]
  const distance = ({ dataset }: HTMLElement) => (reportId ? compareIdStrings(dataset.report!, reportId) : -1)
  const next = rows.find((row) => distance(row) < (isDone ? 0 : 1)) ?? rows.findLast((row) => distance(row) > 0)
  const control =
    next?.querySelector<HTMLElement>('.mod-report-actions > button') ??
    queue.querySelector<HTMLElement>('[role="radio"][tabindex="0"]')
  if (control) claimFocus(control)
}
