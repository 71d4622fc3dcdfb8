/*
 * Puts the day divider and then the unread divider above a row, or nothing if the row has neither.
 * The unread divider has a fixed element id, so no more than one row on the page should carry it.
 */
import { DayDivider, UnreadDivider } from '@kelva/ui'
import type { MessageRowModel } from '../list/messageRows'
import { UNREAD_DIVIDER_ID } from '../list/useScrollTracking'

export function RowDividers({ row }: { row: MessageRowModel }) {
  return (
    <>
      {row.day && <DayDivider date={row.day} inFeed />}
      {row.unread && <UnreadDivider id={UNREAD_DIVIDER_ID} inFeed />}
    </>
  )
}
