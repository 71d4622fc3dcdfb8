import type { IsoTime } from '@kelva/contract/records'
import { joinClassNames } from '@kelva/ui'
import type { ReactNode } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import '../kit/staffLists.css'

interface InboxEntryProps {
  id?: string
  isHighlighted?: boolean
  /** The sender and the subject. */
  head: ReactNode
  createdAt: IsoTime
  text: string
  /** The attachments and the state. */
  children?: ReactNode
}

/** A message from a person to the platform. */
export function InboxEntry({ id, isHighlighted = false, head, createdAt, text, children }: InboxEntryProps) {
  return (
    <li id={id} className={joinClassNames('staff-item', isHighlighted && 'is-highlighted')}>
      <div className="staff-item-head">
        {head}
        <span className="qv-t-caption qv-c-3 staff-item-end">
          <RelativeTime date={createdAt} />
        </span>
      </div>
      <p className="qv-t-body staff-item-text">{text}</p>
      {children}
    </li>
  )
}
