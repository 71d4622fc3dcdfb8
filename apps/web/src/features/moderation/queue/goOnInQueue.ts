import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { claimFocus } from '@kelva/ui'

/**
 * Focuses the given report in the queue, or the next older one if it has left the queue; without a report, the newest.
 * `isDone` skips the report even while it is still listed.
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
